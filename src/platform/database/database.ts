/**
 * The object database over one SQLite connection.
 *
 * Everything is synchronous and there is one connection, so what the connection shows is
 * the committed state outside a write, and the write's own state inside one.
 */
import type { SqlConnection, SqlStatement, SqlValue } from './driver';
import { compileSelection, type Filter, quote, type Selection, type SortKey } from './query/compile';
import { rowOf } from './record';
import { type ResultsOwner, type TableChanges, View } from './results';
import { type Property, readSchemas, type Shape } from './shape';
import { Table, type TableOwner, TableRow } from './table';
import type { Database, DatabaseConfig, ObjectSchema, Results, Stored, UpdateMode } from './types';

/** Statements and compiled queries are kept; texts that were built once and never again make room. */
const KEPT = 300;

export interface DatabaseOptions {
  readonly config: Pick<DatabaseConfig, 'path' | 'schemaVersion' | 'schema'>;
  readonly connection: SqlConnection;
  /** The tables of an older file during its migration, under other names and only to read. */
  readonly tablePrefix?: string;
}

export class ObjectDatabase implements Database, TableOwner, ResultsOwner {
  readonly path: string;
  readonly schemaVersion: number;
  readonly schema: readonly ObjectSchema[];
  readonly followers = new Set<View>();
  isClosed = false;
  isInTransaction = false;

  private readonly connection: SqlConnection;
  private readonly tablePrefix: string;
  private readonly shapes: ReadonlyMap<string, Shape>;
  private readonly tables = new Map<string, Table>();
  private readonly statements = new Kept<SqlStatement>((statement) => statement.finalize());
  private readonly selections = new Kept<Selection>();
  private readonly links = new Map<Shape, ReadonlyArray<{ owner: Table; property: Property }>>();
  private changes = new Map<Table, TableChanges>();
  private readonly unwritten = new Set<TableRow>();
  /** How linked records that come along with a new record are written. */
  private linkMode: UpdateMode = 'modified';
  private readonly changeListeners = new Set<(types: ReadonlySet<string>) => void>();
  private readonly recordListeners = new Map<string, Set<{ listener: () => void }>>();
  private readonly untold: Array<Map<Table, TableChanges>> = [];

  constructor({ config, connection, tablePrefix = '' }: DatabaseOptions) {
    this.path = config.path;
    this.schemaVersion = config.schemaVersion;
    this.schema = config.schema;
    this.connection = connection;
    this.tablePrefix = tablePrefix;
    this.shapes = readSchemas(config.schema);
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
      this.changesOf(table).inserted.add(row);
      return row;
    }
    for (const property of properties) {
      const value = values[property.name];
      if (value !== undefined && property !== primaryKey) known.assign(property, value);
    }
    return known;
  }

  delete(target: object | readonly object[]): void {
    this.assertWritable();
    for (const record of Array.isArray(target) ? [...target] : [target]) {
      const row = rowOf(record);
      if (!(row instanceof TableRow)) throw new TypeError('Only stored records can be deleted');
      row.assertValid();
      const { inserted, updated, deleted } = this.changesOf(row.table);
      // A record made in this very transaction was never there for anybody else.
      if (!inserted.delete(row)) deleted.set(row, row.key);
      updated.delete(row);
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
    this.unwritten.clear();
    for (const [table, { inserted, updated, deleted }] of this.takeChanges()) {
      for (const row of inserted) table.drop(row);
      for (const row of deleted.keys()) table.restore(row);
      for (const row of updated.keys()) row.forget();
      table.version++;
    }
  }

  addChangeListener(listener: (types: ReadonlySet<string>) => void): void {
    this.changeListeners.add(listener);
  }

  removeChangeListener(listener: (types: ReadonlySet<string>) => void): void {
    this.changeListeners.delete(listener);
  }

  watchRecord(type: string, key: string, listener: () => void): () => void {
    const place = placeOf(type, key);
    const entry = { listener };
    const entries = this.recordListeners.get(place) ?? new Set();
    this.recordListeners.set(place, entries.add(entry));
    return () => {
      entries.delete(entry);
      if (entries.size === 0 && this.recordListeners.get(place) === entries) this.recordListeners.delete(place);
    };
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
    this.followers.clear();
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
      const changed = row.table.writeChanges(row);
      const { inserted, updated } = this.changesOf(row.table);
      if (changed.length > 0 && !inserted.has(row))
        updated.set(row, new Set([...(updated.get(row) ?? []), ...changed]));
    }
  }

  readonly keyOfLink = (target: Shape, value: object): string | null => {
    const table = this.tableOf(target.name);
    const row = rowOf(value);
    if (row instanceof TableRow && row.table === table) return row.isDeleted ? null : String(row.key);
    return String(this.store(table, value as Record<string, unknown>, this.linkMode).key);
  };

  private changesOf(table: Table): TableChanges {
    const known = this.changes.get(table);
    if (known) return known;
    const changes: TableChanges = { inserted: new Set(), updated: new Map(), deleted: new Map() };
    this.changes.set(table, changes);
    return changes;
  }

  takeChanges(): Map<Table, TableChanges> {
    const { changes } = this;
    this.changes = new Map();
    return changes;
  }

  private publish(): void {
    this.includeLinking();
    const changes = this.takeChanges();
    for (const [table, { inserted, updated, deleted }] of changes) {
      if (inserted.size + updated.size + deleted.size === 0) changes.delete(table);
      for (const [row, properties] of updated) row.renew(properties);
      // Results that were read within the write still hold the objects of before.
      table.version++;
    }
    if (changes.size === 0) return;
    // A listener that writes has its own commit told after this one, to everybody in the same order.
    this.untold.push(changes);
    if (this.untold.length > 1) return;
    for (let next = this.untold[0]; next; next = this.untold[0]) {
      this.tell(next);
      this.untold.shift();
    }
  }

  /** Whoever shows a record also shows what it links to: a change there is a change here. */
  private includeLinking(): void {
    for (const [table, { updated, deleted }] of [...this.changes]) {
      const linking = this.linksTo(table.shape);
      if (linking.length === 0 || updated.size + deleted.size === 0) continue;
      const keys = JSON.stringify([...[...updated.keys()].map((row) => row.key), ...deleted.values()]);
      for (const { owner, property } of linking) {
        const column = quote(property.name);
        const isAmong = 'IN (SELECT value FROM json_each(?))';
        const condition = property.isList
          ? `EXISTS (SELECT 1 FROM json_each(t.${column}) AS e WHERE e.value ${isAmong})`
          : `t.${column} ${isAmong}`;
        const rows = this.prepare(`SELECT t."$row" FROM ${owner.name} AS t WHERE ${condition}`).all([keys]);
        if (rows.length === 0) continue;
        owner.version++;
        const changes = this.changesOf(owner);
        for (const [id] of rows) {
          const row = owner.rowAt(Number(id));
          if (!changes.inserted.has(row))
            changes.updated.set(row, new Set([...(changes.updated.get(row) ?? []), property]));
        }
      }
    }
  }

  /** The properties that can hold a link to a record of this type. */
  private linksTo(target: Shape): ReadonlyArray<{ owner: Table; property: Property }> {
    const known = this.links.get(target);
    if (known) return known;
    const found = [...this.shapes.values()]
      .filter((shape) => !shape.isEmbedded)
      .flatMap((shape) => {
        const properties = shape.properties.filter(({ kind, target: linked }) => kind === 'link' && linked === target);
        return properties.map((property) => ({ owner: this.tableOf(shape.name), property }));
      });
    this.links.set(target, found);
    return found;
  }

  private tell(changes: ReadonlyMap<Table, TableChanges>): void {
    for (const view of [...this.followers]) if (!this.isClosed) view.tell(changes, isolated);
    if (this.recordListeners.size > 0) this.tellRecordListeners(changes);
    const types = new Set([...changes.keys()].map((table) => table.shape.name));
    for (const listener of [...this.changeListeners]) isolated(() => listener(types));
  }

  private tellRecordListeners(changes: ReadonlyMap<Table, TableChanges>): void {
    for (const [table, { inserted, updated, deleted }] of changes) {
      const keys = [
        ...[...inserted, ...updated.keys()].map((row) => (row.isValid ? row.key : null)),
        ...deleted.values(),
      ];
      for (const key of keys) {
        for (const { listener } of [...(this.recordListeners.get(placeOf(table.shape.name, key)) ?? [])])
          isolated(listener);
      }
    }
  }
}

const placeOf = (type: string, key: SqlValue): string => `${type}/${key}`;

/** The commit stands, whatever a listener makes of it: its failure is its own. */
function isolated(work: () => void): void {
  try {
    work();
  } catch (cause) {
    setTimeout(() => {
      throw cause;
    });
  }
}

/** What a record stands for in a query. */
function keyOf(value: object): SqlValue {
  const row = rowOf(value);
  if (row instanceof TableRow) return row.key;
  throw new Error('A query compares with plain values and records only');
}

/** A cache of what texts were turned into, oldest out first. */
class Kept<T> {
  private readonly values = new Map<string, T>();

  constructor(private readonly release: (value: T) => void = () => undefined) {}

  get(text: string, make: () => T): T {
    const known = this.values.get(text);
    if (known !== undefined) return known;
    const made = make();
    this.values.set(text, made);
    if (this.values.size > KEPT) {
      const [oldest] = this.values;
      if (oldest) {
        this.release(oldest[1]);
        this.values.delete(oldest[0]);
      }
    }
    return made;
  }

  clear(): void {
    for (const value of this.values.values()) this.release(value);
    this.values.clear();
  }
}
