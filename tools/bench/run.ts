/** npm run bench -- <name> [--json]: runs tools/bench/<name>.ts and prints what it measured. */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type { Measure } from './measures';

const round = (value: number): number => Number(value.toPrecision(3));

function print(measures: readonly Measure[]): void {
  const rows = measures.map(({ name, value, unit, goal, detail = '' }) => [
    name,
    `${round(value)} ${unit}`,
    goal === undefined ? '' : `${value <= goal ? 'within' : 'ABOVE'} ${goal} ${unit}`,
    detail,
  ]);
  const widths = [0, 1, 2, 3].map((column) => Math.max(...rows.map((row) => row[column]?.length ?? 0)));
  for (const row of rows) {
    console.log(
      row
        .map((cell, column) => cell.padEnd(widths[column] ?? 0))
        .join('  ')
        .trimEnd(),
    );
  }
}

async function run(): Promise<void> {
  const [name] = process.argv.slice(2).filter((argument) => !argument.startsWith('--'));
  if (!name || !/^\w+$/.test(name) || !existsSync(join(__dirname, `${name}.ts`))) {
    console.error('Usage: npm run bench -- <name of a file in tools/bench> [--json]');
    process.exitCode = 1;
    return;
  }
  const { measure }: { measure(): Promise<Measure[]> } = await import(`./${name}.ts`);
  const measures = await measure();
  print(measures);
  if (process.argv.includes('--json')) {
    console.log(
      JSON.stringify({ measures: measures.map(({ detail: _, ...rest }) => ({ ...rest, value: round(rest.value) })) }),
    );
  }
}

void run();
