/** npm run bench -- <name> [--json]: runs tools/bench/<name>.ts and prints what it measured. */
import { readdirSync } from 'node:fs';
import { parse } from 'node:path';
import type { Measure } from './support/measures';

const NAMES = readdirSync(__dirname, { withFileTypes: true })
  .filter((entry) => entry.isFile() && entry.name !== 'run.ts')
  .map((entry) => parse(entry.name).name);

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
  if (!name || !NAMES.includes(name)) {
    console.error(`Usage: npm run bench -- <${NAMES.join(' | ')}> [--json]`);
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
