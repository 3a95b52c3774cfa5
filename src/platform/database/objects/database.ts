/**
 * The object database over one SQLite connection.
 *
 * Everything is synchronous and there is one connection, so what the connection shows is
 * the committed state outside a write, and the write's own state inside one.
 */
import type { SqlConnection, SqlStatement, SqlValue } from '../driver';
import type { Database, DatabaseConfig, ObjectSchema, Results, Stored, UpdateMode } from '../types';
import { Changes, Links } from './changes';
import { Kept } from './kept';
import { News } from './news';
import { compileSelection, type Filter, quote, type Selection, type SortKey } from './query/compile';
import { rowOf } from './record';
import { type ResultsOwner, View } from './results';
import { TableRow } from './row';
import { readSchemas, type Shape } from './shape';
import { Table, type TableOwner } from './table';

interface DatabaseOptions {
  readonly config: Pick<DatabaseConfig, 'path' | 'schemaVersion' | 'schema'>;
  readonly connection: SqlConnection;
  /** The tables of an older file during its migration, under other names and only to read. */
  readonly tablePrefix?: string;
}

export class ObjectDatabase implements Database, TableOwner, ResultsOwner {
  readonly path: string;
  readonly schemaVersion: number;
  readonly schema: readonly ObjectSchema[];
  readonly news = new News();
  isClosed = false;
  isInTransaction = false;

  private readonly connection: SqlConnection;
  private readonly tablePrefix: string;
  private readonly shapes: ReadonlyMap<string, Shape>;
  private readonly tables = new Map<string, Table>();
  private readonly statements = new Kept<SqlStatement>((statement) => statement.finalize());
  private readonly selections = new Kept<Selection>();
  private readonly changes = new Changes();
  private readonly links: Links;
  private readonly unwritten = new Set<TableRow>();
  /** How linked records that come along with a new record are written. */
  private linkMode: UpdateMode = 'modified';

  constructor({ config, connection, tablePrefix = '' }: DatabaseOptions) {
    this.path = config.path;
    this.schemaVersion = config.schemaVersion;
    this.schema = config.schema;
    this.connection = connection;
    this.tablePrefix = tablePrefix;
    this.shapes = readSchemas(config.schema);
    this.links = new Links(this.shapes, this);
  }

  objects<T>(type: string): Results<T> {
    this.assertOpen();
    return new View(this, this.tableOf(type)).results as Results<T>;
  }

  objectForPrimaryKey<T>(type: string, key: string): Stored<T> | null {
    this.assertOpen();
    return (this.tableOf(type).find(key)?.current ?? null) as Stored<T> | null;
  }

  create<T>(type: string, values: Partial<T> | Record<string, unknown>, mode: UpdateMode = 'never'): Stored<T> {
    this.assertWritable();
    const outerMode = this.linkMode;
    this.linkMode = mode;
    try {
      return this.store(this.tableOf(type), values as Record<string, unknown>, mode).current as Stored<T>;
    } finally {
      this.linkMode = outerMode;
    }
  }

  private store(table: Table, values: Record<string, unknown>, mode: UpdateMode): TableRow {
    const { primaryKey, properties } = table.shape;
    const key = primaryKey ? values[primaryKey.name] : undefined;
    const known = mode !== 'never' && typeof key === 'string' ? table.find(key) : null;
    if (!known) {
      const row = table.insert(values);
      this.changes.of(table).inserted.add(row);
      if (this.changes.isAnew(row)) this.links.rereadLinksTo(table.shape);
      return row;
    }
    const given = properties.filter(({ name }) => values[name] !== undefined && name !== primaryKey?.name);
    known.assignAll(given.map((property) => [property, values[property.name]]));
    return known;
  }

  delete(target: object | readonly object[]): void {
    this.assertWritable();
    for (const record of Array.isArray(target) ? [...target] : [target]) {
      const row = rowOf(record);
      if (!(row instanceof TableRow)) throw new TypeError('Only stored records can be deleted');
      row.assertValid();
      this.changes.noteDeletion(row);
      this.unwritten.delete(row);
      row.table.remove(row);
    }
  }

  write<T>(work: () => T): T {
    this.assertOpen();
    if (this.tablePrefix) throw new Error('The database of the older version can only be read');
    if (this.isInTransaction) throw new Error('A write transaction is already open: they do not nest');
    this.begin();
    let result: T;
    try {
      result = work();
      if (result instanceof Promise) throw new TypeError('The work of a write transaction cannot wait');
      this.commit();
    } catch (cause) {
      this.undo();
      throw cause;
    }
    this.publish();
    return result;
  }

  begin(): void {
    this.prepare('BEGIN').run([]);
    this.isInTransaction = true;
  }

  commit(): void {
    this.settle();
    this.links.unlinkDeleted(this.changes);
    this.settle();
    this.prepare('COMMIT').run([]);
    this.isInTransaction = false;
  }

  undo(): void {
    this.isInTransaction = false;
    try {
      this.prepare('ROLLBACK').run([]);
    } catch {
      // After some failures SQLite has rolled back by itself.
    }
    for (const row of this.unwritten) row.forget();
    this.unwritten.clear();
    for (const [table, { inserted, updated, deleted }] of this.changes.take()) {
      for (const row of inserted) table.drop(row);
      for (const row of deleted.keys()) table.restore(row);
      if (deleted.size > 0) this.links.rereadLinksTo(table.shape);
      for (const row of updated.keys()) row.forget();
      table.version++;
    }
  }

  /** A migration is nobody's news. */
  forgetChanges(): void {
    this.changes.take();
  }

  private publish(): void {
    this.links.noteLinking(this.changes);
    const commit = this.changes.take();
    for (const [table, { updated }] of commit) {
      for (const [row, properties] of updated) row.renew(properties);
      // Results that were read within the write still hold the objects of before.
      table.version++;
    }
    if (commit.size > 0) this.news.publish(commit);
  }

  addChangeListener(listener: (types: ReadonlySet<string>) => void): void {
    this.news.changeListeners.add(listener);
  }

  removeChangeListener(listener: (types: ReadonlySet<string>) => void): void {
    this.news.changeListeners.delete(listener);
  }

  watchRecord(type: string, key: string, listener: () => void): () => void {
    return this.news.watchRecord(type, key, listener);
  }

  saved(): Promise<void> {
    return this.connection.saved();
  }

  flushed(): Promise<void> {
    return this.connection.flushed();
  }

  close(): void {
    if (this.isClosed) return;
    if (this.isInTransaction) throw new Error('The database cannot close during a write transaction');
    this.release();
    this.connection.close();
  }

  /** Ends this view of the file and leaves the connection open. */
  release(): void {
    this.isClosed = true;
    this.news.end();
    this.statements.clear();
    for (const table of this.tables.values()) table.forgetAll();
  }

  assertOpen(): void {
    if (this.isClosed) throw new Error('The database is closed');
  }

  assertWritable(): void {
    this.assertOpen();
    if (!this.isInTransaction) throw new Error('Records can only be changed inside a write transaction');
  }

  prepare(sql: string): SqlStatement {
    return this.statements.get(sql, () => this.connection.prepare(sql));
  }

  tableOf(type: string): Table {
    const known = this.tables.get(type);
    if (known) return known;
    const shape = this.shapes.get(type);
    if (!shape || shape.isEmbedded) throw new Error(`'${type}' is not a record type of this database`);
    const table = new Table(shape, quote(this.tablePrefix + type), this);
    this.tables.set(type, table);
    return table;
  }

  selectionOf(table: Table, filters: readonly Filter[], sorting: readonly SortKey[]): Selection {
    const texts = filters.map(({ text }) => text);
    return this.selections.get(JSON.stringify([table.shape.name, texts, sorting]), () =>
      compileSelection(table.shape, (type) => this.tableOf(type).name, texts, sorting, keyOf),
    );
  }

  select({ sql, sqlAmong, bind }: Selection, filters: readonly Filter[], among?: readonly number[]): number[] {
    const values = bind(filters);
    const rows = among ? this.prepare(sqlAmong).all([...values, JSON.stringify(among)]) : this.prepare(sql).all(values);
    return rows.map(([id]) => Number(id));
  }

  noteChange(row: TableRow): void {
    this.unwritten.add(row);
  }

  settle(): void {
    this.assertOpen();
    for (const row of this.unwritten) {
      this.unwritten.delete(row);
      this.changes.noteUpdate(row, row.table.writeChanges(row));
    }
  }

  readonly keyOfLink = (target: Shape, value: object): string | null => {
    const table = this.tableOf(target.name);
    const row = rowOf(value);
    if (row instanceof TableRow && row.table === table) return row.isDeleted ? null : String(row.key);
    return String(this.store(table, value as Record<string, unknown>, this.linkMode).key);
  };
}

/** What a record stands for in a query. */
function keyOf(value: object): SqlValue {
  const row = rowOf(value);
  if (row instanceof TableRow) return row.key;
  throw new Error('A query compares with plain values and records only');
}
