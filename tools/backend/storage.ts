/** Puts the world into the records and, where there is a file, what became of it since. */
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { PlainObject } from '@/core/util/objects';
import type { Records, Row, StoredRow } from './records';
import type { World } from './world/world';

const SAVE_AFTER_MS = 500;

interface Saved {
  /** The world's rows as they were put in, so that a changed one is told from one that a person changed. */
  world: Record<string, string>;
  rows: StoredRow[];
}

const keyOf = ({ row }: World[number]): string => `${row._model} ${row.id}`;

/** What is new in the world since the last start, but for what somebody has changed in the meantime. */
function news({ row }: World[number], before: string | undefined, records: Records): Row {
  const { id, _model } = row;
  const stored = records.find(_model, id)?.row;
  if (!stored) return row;
  const old: PlainObject = before ? JSON.parse(before) : {};
  const isUntouched = (name: string) => JSON.stringify(stored[name]) === JSON.stringify(old[name]);
  return { ...Object.fromEntries(Object.entries(row).filter(([name]) => isUntouched(name))), id, _model };
}

export function keepInFile(records: Records, world: World, file: string | undefined): { close: () => void } {
  const saved: Saved = file && existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : { world: {}, rows: [] };
  records.restore(saved.rows);

  const known: Saved['world'] = {};
  // A first start dates the world into the past: what a device does from now on is newer.
  const firstAt = Date.now() - world.length - 1000;
  for (const [index, entry] of world.entries()) {
    const key = keyOf(entry);
    known[key] = JSON.stringify(entry.row);
    if (known[key] !== saved.world[key])
      records.put(news(entry, saved.world[key], records), entry.owner, saved.rows.length ? undefined : firstAt + index);
  }
  if (!file) return { close: () => undefined };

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
  return {
    close() {
      process.off('exit', save);
      save();
    },
  };
}
