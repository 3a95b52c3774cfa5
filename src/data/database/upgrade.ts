/**
 * A database file of an older schema version is replaced by the shipped one and filled again by
 * synchronisation. What would be lost are changes that the server does not have yet: while the
 * engine opens the old file, this takes plain copies of those records for a later upload.
 */
import type { Database } from '@/platform/database/types';

export type PlainRecord = Record<string, unknown>;
export type RecordsByType = Record<string, PlainRecord[]>;

export interface CapturedDirtyRecords {
  /** Records with changes to upload, by type; no type without records. */
  dirtyRecords: RecordsByType;
  /** Contexts and insights of the captured persons: the server takes them together with the person. */
  personRelated: RecordsByType;
}

/** Record types that keep a list of their changes and are sent by it. */
export const UPLOADED_TYPES = ['Card', 'Person', 'UserSettings', 'Place', 'WidgetData'] as const;
const PERSON_RELATED_TYPES = ['PersonContext', 'PersonInsight'] as const;

let upgradeDetected = false;
let captured: CapturedDirtyRecords | null = null;

const asJson = (value: unknown): unknown => JSON.parse(JSON.stringify(value));

/** A copy without any tie to the database; a field that can't be written as JSON is left out. */
function captureObject(record: object): PlainRecord {
  try {
    return asJson(record) as PlainRecord;
  } catch {
    const copy: PlainRecord = {};
    for (const name in record) {
      try {
        const value: unknown = Reflect.get(record, name);
        if (value !== undefined && typeof value !== 'function') copy[name] = asJson(value);
      } catch {
        // The rest of the record is still worth saving.
      }
    }
    return copy;
  }
}

type Copy = (find: () => Iterable<object>) => PlainRecord[];

const copyAll: Copy = (find) => [...find()].map((record) => asJson(record) as PlainRecord);

/** An older file may lack the type or the field. */
const copyWhatThereIs: Copy = (find) => {
  try {
    return [...find()].map(captureObject);
  } catch {
    return [];
  }
};

function byType(entries: ReadonlyArray<readonly [string, PlainRecord[]]>): RecordsByType {
  return Object.fromEntries(entries.filter(([, records]) => records.length > 0));
}

/** Copies of everything that still has to be uploaded; null when there is nothing. Fails for a damaged file. */
export function captureDirtyRecords(database: Database, copy = copyAll): CapturedDirtyRecords | null {
  const dirtyRecords = byType(
    UPLOADED_TYPES.map((type) => [type, copy(() => database.objects(type).filtered('_delta.@count > 0'))] as const),
  );
  if (Object.keys(dirtyRecords).length === 0) return null;
  const personIds = (dirtyRecords.Person ?? []).map(({ id }) => id);
  const personRelated = byType(
    PERSON_RELATED_TYPES.map(
      (type) => [type, copy(() => database.objects(type).filtered('personId IN $0', personIds))] as const,
    ),
  );
  return { dirtyRecords, personRelated };
}

/** The migration callback. Files older than version 1 are adjusted by the engine and stay. */
export function runMigrations(oldDatabase: Database, _newDatabase: Database): void {
  if (oldDatabase.schemaVersion < 1) return;
  upgradeDetected = true;
  captured = captureDirtyRecords(oldDatabase, copyWhatThereIs) ?? captured;
}

export function wasUpgradeDetected(): boolean {
  return upgradeDetected;
}

export function clearUpgradeDetected(): void {
  upgradeDetected = false;
}

/** Hands the captured records to one taker; a second call gets null. */
export function getCapturedDirtyRecords(): CapturedDirtyRecords | null {
  const taken = captured;
  captured = null;
  return taken;
}

export function hasCapturedDirtyRecords(): boolean {
  return captured !== null;
}

export function restoreCapturedDirtyRecords(records: CapturedDirtyRecords | null): void {
  captured = records;
}

export function _resetMigrationState(): void {
  upgradeDetected = false;
  captured = null;
}
