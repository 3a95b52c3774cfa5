/**
 * The app's object database: typed records in one file, read and written synchronously.
 *
 * A record object is live: its properties read the last committed state. A committed
 * change gives the record a new object identity in live results, and leaves the identity
 * of every unchanged record alone, so that lists redraw only the rows that changed. A change
 * of a linked record counts as a change of the records that link to it.
 *
 * A record's properties are inherited accessors: `{ ...record }` copies none of them, use
 * `record.toJSON()`. Embedded objects and lists are ordinary objects and arrays. Inside a
 * write they can be changed in place; after the commit that changed them they are old
 * copies, to be read again from their record.
 */

/** "string", "string?", "Card[]", "string[]", … or the long form. */
export type PropertyDefinition = string | PropertyOptions;

export interface PropertyOptions {
  /** string, int, float, double, decimal128, bool, date, mixed, list, or the name of a schema. */
  type: string;
  /** Element type of a list, or the schema of an object property. */
  objectType?: string;
  optional?: boolean;
  indexed?: boolean;
  /** A value, or a function that computes one for each new record. */
  default?: unknown;
}

export interface ObjectSchema {
  name: string;
  /** Stored inside its owner, without a key or a table of its own. */
  embedded?: boolean;
  primaryKey?: string;
  properties: Record<string, PropertyDefinition>;
  /** Gets the prototype of the schema's records, once, for accessors beside those of the properties. */
  extend?: (prototype: object) => void;
}

export interface DatabaseConfig {
  /** File name inside the app's documents folder. */
  path: string;
  schemaVersion: number;
  schema: readonly ObjectSchema[];
  /** Runs inside the open when the file is of an older version or has other schemas. The old side is read-only. */
  onMigration?: (oldDatabase: Database, newDatabase: Database) => void;
  shouldCompact?: (totalBytes: number, usedBytes: number) => boolean;
  /** A damaged page in the middle of the file shows itself only when someone reads there: called each time. */
  onDamage?: () => void;
}

/** 'never' fails on a known key; 'all' and 'modified' leave absent fields of a known record untouched. */
export type UpdateMode = 'never' | 'modified' | 'all';

/** What every stored record offers beside its own properties. */
interface StoredRecord {
  isValid(): boolean;
  /** A plain copy: embedded objects and lists included, links as records' plain copies. */
  toJSON(): Record<string, unknown>;
  /** Name of the record's schema. */
  objectType(): string;
}

export type Stored<T> = T & StoredRecord;

export interface CollectionChanges {
  insertions: number[];
  /** Indexes in the results as they are now. */
  modifications: number[];
  /** Indexes in the results as they were before. */
  deletions: number[];
}

export type ResultsListener<T> = (results: Results<T>, changes: CollectionChanges) => void;

/**
 * A live, ordered view of the records that match. Reading it always gives the committed
 * state (inside a write: also the write's own changes). Behaves as a read-only array.
 */
export interface Results<T> extends ReadonlyArray<Stored<T>> {
  /** Further restricts the view; `$0`, `$1`… stand for the arguments. */
  filtered(query: string, ...args: unknown[]): Results<T>;
  sorted(property: string, descending?: boolean): Results<T>;
  sorted(order: ReadonlyArray<string | readonly [property: string, descending: boolean]>): Results<T>;
  /** Called after each committed write that changed what the view shows, or with `keyPaths`, changed those fields. */
  addListener(listener: ResultsListener<T>, keyPaths?: readonly string[]): void;
  removeListener(listener: ResultsListener<T>): void;
  removeAllListeners(): void;
}

export interface Database {
  readonly path: string;
  readonly schemaVersion: number;
  readonly schema: readonly ObjectSchema[];
  readonly isClosed: boolean;
  readonly isInTransaction: boolean;
  objects<T = Record<string, unknown>>(type: string): Results<T>;
  objectForPrimaryKey<T = Record<string, unknown>>(type: string, key: string): Stored<T> | null;
  /** Only inside `write`. Unknown fields are ignored; a missing key takes the schema's default. */
  create<T = Record<string, unknown>>(
    type: string,
    values: Partial<T> | Record<string, unknown>,
    mode?: UpdateMode,
  ): Stored<T>;
  /** Only inside `write`: one record, a list of records or results. */
  delete(target: object | readonly object[]): void;
  /** One transaction: everything is undone when `work` throws. Not nestable, and `work` cannot wait. */
  write<T>(work: () => T): T;
  /** Called after each commit with the names of the record types that it touched. */
  addChangeListener(listener: (types: ReadonlySet<string>) => void): void;
  removeChangeListener(listener: (types: ReadonlySet<string>) => void): void;
  /** Called after each commit that made, changed or deleted this record; returns the unsubscribe function. */
  watchRecord(type: string, key: string, listener: () => void): () => void;
  /** Resolves when everything committed so far survives the end of the process; fails when it will not. */
  saved(): Promise<void>;
  /** Resolves when everything committed so far survives the end of the process, and nothing that it deleted does. */
  flushed(): Promise<void>;
  close(): void;
}

/** Files of the documents folder in which databases live; also holds small files beside them. */
export interface DatabaseFiles {
  exists(path: string): Promise<boolean>;
  /** In bytes, with what the engine has committed beside the file and not yet moved into it. */
  size(path: string): Promise<number>;
  read(path: string): Promise<Uint8Array | null>;
  /** Replaces the file as a whole or not at all; resolves when it is durable. */
  write(path: string, bytes: Uint8Array): Promise<void>;
  /** Removes the file and everything the engine keeps beside it (journals). Absent files are fine. */
  delete(path: string): Promise<void>;
  /** False in a build without the module that inflates assets. */
  readonly canInflateAssets: boolean;
  /** Inflates a gzip asset shipped with the app over `path`, whole or not at all. Fails when there is no such asset. */
  inflateAsset(assetName: string, path: string): Promise<void>;
}

/** Messages that tell a damaged or foreign file from other open failures. */
export const DATABASE_FILE_DAMAGED = 'file is not a database';
