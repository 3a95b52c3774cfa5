/**
 * Keeps changes that the server does not have yet through the loss of the database file.
 *
 * Two files beside the database, replaced as a whole at each write:
 * - the outbox repeats what the open database still has to upload. It is read only when the
 *   database turns out damaged, because then nothing else knows those changes.
 * - the kept file holds what a deleted database left to upload. It is written before the deletion,
 *   so any later process finds it. The start of the signed-in mode uploads it and drops each type
 *   after its upload succeeded; sign-out deletes both files. What fails waits for the next start,
 *   and a field that was edited anew by then is no longer sent: the older value would win.
 *
 * They are as open as the database itself, in the same private folder, and hold nothing that it
 * does not: a cipher would add a key to lose, and no protection.
 */
import { logger } from '@/core/log/logger';
import { parseJson } from '@/core/util/objects';
import { debounce, deferIdle } from '@/core/util/timing';
import {
  changedMembers,
  DELETED_MARKER,
  deltaAfterUpload,
  isOvertaken,
  joinedDeltas,
  withMembersOf,
} from '@/data/records/base/rows';
import { databaseFiles } from '@/platform/database';
import type { Database } from '@/platform/database/types';
import {
  type CapturedDirtyRecords,
  captureDirtyRecords,
  type PlainRecord,
  type RecordsByType,
  UPLOADED_TYPES,
} from './upgrade';

const KEPT_FILE = 'orvik-unsent.json';
const OUTBOX_FILE = 'orvik-outbox.json';
/** Long enough to take a burst of edits together, short enough to miss little. */
const OUTBOX_DELAY_MS = 500;

interface KeptRecords extends CapturedDirtyRecords {
  /** The database was replaced, and no signed-in start has begun to fill it again. */
  fullSync: boolean;
}

const log = logger('UnsentRecords');

/** Reading, changing and writing a file are separate steps with waits between: one change at a time. */
let lastChange: Promise<unknown> = Promise.resolve();

function inTurn<T>(work: () => Promise<T>): Promise<T> {
  const turn = lastChange.then(work, work);
  lastChange = turn.catch(() => undefined);
  return turn;
}

async function readFile(path: string): Promise<KeptRecords | null> {
  const bytes = await databaseFiles.read(path);
  if (!bytes) return null;
  try {
    const { fullSync = false, dirtyRecords = {}, personRelated = {} } = JSON.parse(new TextDecoder().decode(bytes));
    return { fullSync, dirtyRecords, personRelated };
  } catch {
    // The parser quotes what it read, which is personal data: its error is not logged.
    log.error('Unsent records can not be read', { path });
    return null;
  }
}

const writeFile = (path: string, text: string): Promise<void> =>
  databaseFiles.write(path, new TextEncoder().encode(text));

const changesOf = ({ _delta }: PlainRecord): string[] => (Array.isArray(_delta) ? _delta : []);

/** The newer copy, with the fields and members that were edited only before the older one was kept. */
function mergedRecord(older: PlainRecord, newer: PlainRecord): PlainRecord {
  const [before, since] = [changesOf(older), changesOf(newer)];
  if ([...before, ...since].includes(DELETED_MARKER)) return newer;
  const carried = before.filter((name) => !since.includes(name)).flatMap((name) => [name, `_${name}`]);
  const fields = Object.entries(older).filter(([name]) => carried.includes(name));
  const left = before.filter((change) => !isOvertaken(change, since));
  const members = Object.entries(newer).flatMap(([name, value]) => {
    const names = changedMembers(left, name.replace(/^_/, ''));
    return names.length > 0 ? [[name, withMembersIn(value, older[name], names)]] : [];
  });
  const _delta = joinedDeltas(before, since);
  return { ...newer, ...Object.fromEntries([...members, ...fields]), _delta };
}

/** Documents are kept as JSON text. */
const withMembersIn = (value: unknown, other: unknown, names: readonly string[]): unknown =>
  typeof value === 'string' && typeof other === 'string'
    ? JSON.stringify(withMembersOf(parseJson(value), parseJson(other), names))
    : withMembersOf(value, other, names);

function mergedTypes(older: RecordsByType, newer: RecordsByType): RecordsByType {
  const merged = { ...older };
  for (const [type, records] of Object.entries(newer)) {
    const byId = new Map((older[type] ?? []).map((record) => [record.id, record]));
    for (const record of records) {
      const known = byId.get(record.id);
      byId.set(record.id, known ? mergedRecord(known, record) : record);
    }
    merged[type] = [...byId.values()];
  }
  return merged;
}

/** Call before the database file is deleted. Adds to what an earlier replacement left. */
export function keepUnsent(captured: CapturedDirtyRecords | null): Promise<void> {
  return inTurn(async () => {
    const kept = await readFile(KEPT_FILE);
    const content: KeptRecords = {
      fullSync: true,
      dirtyRecords: mergedTypes(kept?.dirtyRecords ?? {}, captured?.dirtyRecords ?? {}),
      personRelated: mergedTypes(kept?.personRelated ?? {}, captured?.personRelated ?? {}),
    };
    await writeFile(KEPT_FILE, JSON.stringify(content));
    // It repeats the same changes; the next database begins its own.
    await databaseFiles.delete(OUTBOX_FILE);
  });
}

export function readUnsent(): Promise<KeptRecords | null> {
  return inTurn(() => readFile(KEPT_FILE));
}

function changeKept(change: (kept: KeptRecords) => KeptRecords): Promise<void> {
  return inTurn(async () => {
    const kept = await readFile(KEPT_FILE);
    if (!kept) return;
    const next = change(kept);
    const isOver = !next.fullSync && Object.keys(next.dirtyRecords).length === 0;
    await (isOver ? databaseFiles.delete(KEPT_FILE) : writeFile(KEPT_FILE, JSON.stringify(next)));
  });
}

function withRecords(kept: KeptRecords, type: string, records: PlainRecord[]): KeptRecords {
  if (records.length > 0) return { ...kept, dirtyRecords: { ...kept.dirtyRecords, [type]: records } };
  const { [type]: _gone, ...dirtyRecords } = kept.dirtyRecords;
  return { ...kept, dirtyRecords, personRelated: type === 'Person' ? {} : kept.personRelated };
}

/** Call after the type's records were uploaded, and only then. */
export const dropUnsent = (type: string): Promise<void> => changeKept((kept) => withRecords(kept, type, []));

/** The upload of kept records that is under way. Never fails. */
let upload: Promise<unknown> = Promise.resolve();

/** Newer changes of the same types go up after this upload. */
export function putFirst(work: Promise<void>): void {
  upload = Promise.allSettled([upload, work]);
}

/** Fields that two records of one thing share, where each has an id of its own. */
const IDENTITY: Readonly<Record<string, readonly string[]>> = { WidgetData: ['cardId', 'key'], UserSettings: [] };

/** Call before newer changes of a type go up. */
export async function overtakeUnsent(type: string, newer: readonly PlainRecord[]): Promise<void> {
  if (newer.length === 0 || !UPLOADED_TYPES.some((uploaded) => uploaded === type)) return;
  await upload;
  const fields = IDENTITY[type] ?? ['id'];
  const changesSince = (record: PlainRecord): string[] =>
    newer.filter((other) => fields.every((field) => other[field] === record[field])).flatMap(changesOf);
  await changeKept((kept) => {
    const records = (kept.dirtyRecords[type] ?? []).map((record) => {
      const since = changesSince(record);
      // Whoever edits a deleted record wants it back.
      const isOld = (name: string): boolean =>
        isOvertaken(name, since) || (name === DELETED_MARKER && since.length > 0);
      return { ...record, _delta: deltaAfterUpload(changesOf(record), isOld) };
    });
    const left = records.filter(({ _delta }) => _delta.length > 0);
    return withRecords(kept, type, left);
  });
}

/** Call when the signed-in start has reset the cursors, so that the next start does not do it again. */
export function markFullSyncStarted(): Promise<void> {
  return changeKept((kept) => ({ ...kept, fullSync: false }));
}

/** For sign-out: nothing of the person stays, and the next one waits for nothing. */
export function deleteUnsent(): Promise<void> {
  upload = Promise.resolve();
  return inTurn(async () => {
    await Promise.all([databaseFiles.delete(KEPT_FILE), databaseFiles.delete(OUTBOX_FILE)]);
  });
}

/** What a database that can't be opened any more had to upload. */
export function readOutbox(): Promise<CapturedDirtyRecords | null> {
  return inTurn(() => readFile(OUTBOX_FILE));
}

/** Keeps the outbox in step with the database; returns the function that ends it. */
export function followUnsent(database: Database): () => void {
  const types: ReadonlySet<string> = new Set(UPLOADED_TYPES);
  let saved: string | undefined;
  const save = async (): Promise<void> => {
    if (database.isClosed) return;
    const captured = captureDirtyRecords(database);
    const text = JSON.stringify(captured);
    if (text === saved) return;
    await (captured ? writeFile(OUTBOX_FILE, text) : databaseFiles.delete(OUTBOX_FILE));
    saved = text;
  };
  const report = (cause: unknown): void => log.warn('Outbox not saved', {}, cause);
  const update = debounce(() => deferIdle(() => void inTurn(save).catch(report)), OUTBOX_DELAY_MS);
  const onCommit = (touched: ReadonlySet<string>): void => {
    if ([...touched].some((type) => types.has(type))) update();
  };
  database.addChangeListener(onCommit);
  // The last process may have ended before its latest changes were copied.
  update();
  return () => {
    update.cancel();
    database.removeChangeListener(onCommit);
  };
}
