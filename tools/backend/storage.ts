/** Puts the world into the records and, where there is a file, what became of it since. */
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { Records, StoredRow } from './records';
import type { World } from './world/world';

const SAVE_AFTER_MS = 500;

interface Saved {
  /** The world's rows as they were put in, so that a changed one is told from one that a person changed. */
  world: Record<string, string>;
  rows: StoredRow[];
}

const keyOf = ({ row }: World[number]): string => `${row._model} ${row.id}`;

export function keepInFile(records: Records, world: World, file: string | undefined): { save: () => void } {
  const saved: Saved = file && existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : { world: {}, rows: [] };
  records.restore(saved.rows);

  const known: Saved['world'] = {};
  // A first start dates the world into the past: what a device does from now on is newer.
  const firstAt = Date.now() - world.length - 1000;
  for (const [index, entry] of world.entries()) {
    const key = keyOf(entry);
    known[key] = JSON.stringify(entry.row);
    if (known[key] !== saved.world[key])
      records.put(entry.row, entry.owner, saved.rows.length ? undefined : firstAt + index);
  }
  if (!file) return { save: () => undefined };

  let timer: NodeJS.Timeout | undefined;
  const save = () => {
    clearTimeout(timer);
    timer = undefined;
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(`${file}.new`, JSON.stringify({ world: known, rows: records.snapshot() } satisfies Saved));
    renameSync(`${file}.new`, file);
  };
  process.once('exit', save);
  records.onChange = () => {
    timer ??= setTimeout(save, SAVE_AFTER_MS);
  };
  return { save };
}
