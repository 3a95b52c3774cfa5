/** The rows of one record type: how they are found, written and shared. */
import type { SqlStatement, SqlValue } from './driver';
import { type Holder, toLive, withoutDeleted } from './live';
import { quote } from './query/compile';
import { buildRecordClass, type Row } from './record';
import { isDocument, isStructured, type Property, type Shape } from './shape';
import { type Json, type KeyOfLink, toColumn, valueOrInitial } from './values';

/** What a table needs of the database around it. */
export interface TableOwner {
  readonly isClosed: boolean;
  /** Throws outside a write transaction. */
  assertWritable(): void;
  prepare(sql: string): SqlStatement;
  /** The row is written before the next query, or at the commit. */
  noteChange(row: TableRow): void;
  tableOf(type: string): Table;
  /**
   * Turns linked records into the keys that columns store.
   */
  readonly keyOfLink: KeyOfLink;
}

/** Rows that are read together when the first of them is touched. */
export interface Batch {
  rows: readonly TableRow[];
}

/**
 * The state of one record: the column values as read, the live objects opened from them, and the
 * changes not yet written. `load` fills the values on first use, `assign` and `ColumnHolder` note
 * changes, and `Table.writeChanges` stores them.
 */
export class TableRow implements Row {
  /**
   * One reference serves both caches of the table, and neither keeps the row alive.
   */
  readonly reference = new WeakRef<TableRow>(this);
  /**
   * Null until the row is read and again after `forget`. Slot 0 is the row's id, and document
   * columns may still be missing at the end.
   */
  values: SqlValue[] | null = null;
  /**
   * Objects and lists opened from their columns, by property index. An empty slot is opened again
   * from `values`.
   */
  held: unknown[] | null = null;
  batch: Batch | null = null;
  isDeleted = false;
  /** Properties that changed since the row was last written, and how. */
  unwritten: Map<Property, 'assigned' | 'in place'> | null = null;
  private record: object | null = null;

  constructor(
    readonly table: Table,
    readonly id: number,
  ) {}

  get isValid(): boolean {
    return !this.isDeleted && !this.table.owner.isClosed;
  }

  get key(): SqlValue {
    const { primaryKey } = this.table.shape;
    return primaryKey ? this.stored(primaryKey) : null;
  }

  /** The object that stands for the row as it is now. */
  get current(): object {
    // The same object is given out until `renew`, so comparing by identity works.
    this.record ??= new this.table.recordClass(this);
    return this.record;
  }

  /** From now on another object stands for the row, so that whoever compares objects sees the change. */
  renew(changed: Iterable<Property>): void {
    this.record = null;
    // An object opened earlier no longer matches its slot, so `ColumnHolder.beforeChange` refuses
    // edits through it.
    if (this.held) for (const property of changed) this.held[property.index] = undefined;
  }

  /**
   * Drops unwritten changes too; the next read takes the values from the file.
   */
  forget(): void {
    this.values = null;
    this.held = null;
    this.unwritten = null;
  }

  load(): SqlValue[] {
    this.assertValid();
    // Rows that already have values are left out, because reading them again would overwrite
    // assignments not yet written. Without a batch the row is read alone.
    const rows = this.batch?.rows.filter((row) => !row.values && !row.isDeleted) ?? [this];
    this.batch = null;
    this.table.read(rows);
    if (!this.values) throw new Error(`A '${this.table.shape.name}' record is missing in the database file`);
    return this.values;
  }

  stored(property: Property): SqlValue {
    const values = this.values ?? this.load();
    // Document columns are read when one is first asked for, and appended to the others. With an
    // id and three plain columns the length is 4, so index 4 triggers the query and index 3 does
    // not. This needs the document columns to have the highest indexes.
    if (property.index >= values.length) values.push(...this.table.readDocuments(this.id));
    return values[property.index] ?? null;
  }

  open(property: Property): unknown {
    const held = this.held?.[property.index];
    if (typeof held === 'object' && held !== null) return withoutDeleted(held);
    const stored = this.stored(property);
    const { target, isList } = property;
    // A single link is looked up on each read and not held, so it gives null once its target is
    // deleted.
    if (property.kind === 'link' && !isList) {
      return typeof stored === 'string' && target ? this.table.linked(target, stored) : null;
    }
    // A list is opened even from an empty column, so that there is an object to add to.
    if (stored === null && !isList) return null;
    const json: Json = typeof stored === 'string' ? JSON.parse(stored) : null;
    const holder = new ColumnHolder(this, property);
    this.held ??= [];
    // The slot and `root` must be the same object, since `beforeChange` compares them.
    this.held[property.index] = holder.root = toLive(this.table.shape, property, json, holder);
    return holder.root;
  }

  assign(property: Property, value: unknown): void {
    const { shape, owner } = this.table;
    owner.assertWritable();
    this.assertValid();
    const stored = toColumn(shape, property, value, owner.keyOfLink);
    // Column values are compared, not objects. With a change pending, an equal value still has to
    // pass: if a list stored as [1] was edited in place to [1,2], assigning [1] must discard that
    // edit, although `values` still says [1].
    if (this.stored(property) === stored && !this.unwritten?.has(property)) return;
    // Comes after the comparison, so assigning the key it already has is allowed.
    if (property === shape.primaryKey) throw new Error(`The key '${shape.name}.${property.name}' cannot change`);
    if (this.values) this.values[property.index] = stored;
    // The next read opens the new value instead of the object held for the old one.
    if (this.held) this.held[property.index] = undefined;
    this.markChanged(property, 'assigned');
  }

  markChanged(property: Property, how: 'assigned' | 'in place'): void {
    this.unwritten ??= new Map();
    // 'assigned' is never lowered to 'in place': `values` already holds the assigned value, so
    // `writeChanges` could find no difference and skip the write.
    if (this.unwritten.get(property) !== 'assigned') this.unwritten.set(property, how);
    this.table.owner.noteChange(this);
  }

  assertValid(): void {
    const { shape, owner } = this.table;
    if (this.isDeleted) throw new Error(`This '${shape.name}' record has been deleted`);
    if (owner.isClosed) throw new Error(`The database of this '${shape.name}' record is closed`);
  }
}

/** Ties the objects and lists of a column to their row. */
class ColumnHolder implements Holder {
  root: unknown;

  constructor(
    private readonly row: TableRow,
    private readonly property: Property,
  ) {}

  get keyOf(): KeyOfLink {
    return this.row.table.owner.keyOfLink;
  }

  beforeChange(): void {
    const { row, property } = this;
    row.table.owner.assertWritable();
    row.assertValid();
    // Writing an old copy back would undo what was stored since.
    if (row.held?.[property.index] !== this.root) {
      throw new Error(`'${property.name}' has changed since it was read: read it again from its record`);
    }
    // Only notes that the column may differ; its new text is made in `writeChanges`.
    row.markChanged(property, 'in place');
  }

  linked(target: Shape, key: string): object | null {
    return this.row.table.linked(target, key);
  }
}

/**
 * Kinds not listed here become TEXT, among them strings and the keys of links.
 */
const COLUMN_TYPES: Partial<Record<Property['kind'], string>> = {
  int: 'INTEGER',
  bool: 'INTEGER',
  date: 'INTEGER',
  float: 'REAL',
  double: 'REAL',
  decimal128: 'REAL',
};

/**
 * Keeps one `TableRow` per id for as long as somebody holds it, so that all users of a record
 * share its values and pending changes. Rows are found by id or by key through weak caches, and
 * `version` rises with every insert, update and delete.
 */
export class Table {
  readonly recordClass;
  /** Counts the writes, so that results know when to look again. */
  version = 0;
  private readonly sql: Readonly<
    Record<'find' | 'read' | 'readMany' | 'documents' | 'insert' | 'delete' | 'nextId', string>
  >;
  /**
   * Read from the file at the first insert and counted on in memory after that.
   */
  private nextId: number | null = null;
  private readonly rows = new RowCache<number>();
  /**
   * Knows only rows whose values have been read or inserted, so a miss here still needs a query.
   */
  private readonly rowsByKey = new RowCache<SqlValue>();

  constructor(
    readonly shape: Shape,
    /** Name in the file, quoted. */
    readonly name: string,
    readonly owner: TableOwner,
  ) {
    this.recordClass = buildRecordClass(shape);
    const listOf = (properties: readonly Property[]) =>
      properties.map((property) => `t.${quote(property.name)}`).join(', ');
    // Document columns stay out of the common queries and are fetched for one row at a time by
    // `readDocuments`.
    const columns = listOf(shape.stored.filter((property) => !isDocument(property)));
    const select = `SELECT t."$row", ${columns} FROM`;
    this.sql = {
      find: `${select} ${name} AS t WHERE ${quote(shape.primaryKey?.name ?? '')} = ?`,
      read: `${select} ${name} AS t WHERE "$row" = ?`,
      // In the order of the list, each row found by its id.
      readMany: `${select} json_each(?) AS wanted CROSS JOIN ${name} AS t ON t."$row" = wanted.value`,
      documents: `SELECT ${listOf(shape.stored.filter(isDocument))} FROM ${name} AS t WHERE "$row" = ?`,
      insert: `INSERT INTO ${name} VALUES (?${', ?'.repeat(shape.stored.length)})`,
      delete: `DELETE FROM ${name} WHERE "$row" = ?`,
      nextId: `SELECT coalesce(max("$row"), 0) + 1 FROM ${name}`,
    };
  }

  static creationOf(this: void, shape: Shape): string[] {
    const { name } = shape;
    const columns = shape.stored.map((property) => {
      // Structure is checked before kind: a list of `int` is JSON text and needs TEXT, not
      // INTEGER.
      const type = isStructured(property) ? 'TEXT' : (COLUMN_TYPES[property.kind] ?? 'TEXT');
      return `${quote(property.name)} ${type}${property === shape.primaryKey ? ' NOT NULL UNIQUE' : ''}`;
    });
    // The key is left out because SQLite already builds an index for UNIQUE.
    const indexed = shape.properties.filter((property) => property.isIndexed && property !== shape.primaryKey);
    return [
      `CREATE TABLE ${quote(name)} ("$row" INTEGER PRIMARY KEY, ${columns.join(', ')})`,
      ...indexed.map(
        (property) => `CREATE INDEX ${quote(`${name}.${property.name}`)} ON ${quote(name)} (${quote(property.name)})`,
      ),
    ];
  }

  /**
   * Reads nothing: a new row gets its values on first use. Making a row elsewhere could give one
   * record two sets of pending changes.
   */
  rowAt(id: number): TableRow {
    const known = this.rows.get(id);
    if (known) return known;
    const row = new TableRow(this, id);
    this.rows.set(id, row);
    return row;
  }

  find(key: SqlValue): TableRow | null {
    const known = this.rowsByKey.get(key);
    if (known) return known;
    const { primaryKey, name } = this.shape;
    if (!primaryKey) throw new Error(`'${name}' has no primary key`);
    const [values] = this.owner.prepare(this.sql.find).all([key]);
    if (!values) return null;
    // The row may be known by its id though not by its key, so it is taken from `rowAt`.
    const row = this.rowAt(Number(values[0]));
    // Values already there may contain unwritten assignments and are kept.
    if (!row.values) this.fill(row, values);
    return row;
  }

  linked(target: Shape, key: string): object | null {
    return this.owner.tableOf(target.name).find(key)?.current ?? null;
  }

  read(rows: readonly TableRow[]): void {
    const [only] = rows;
    const found =
      rows.length === 1 && only
        ? this.owner.prepare(this.sql.read).all([only.id])
        : this.owner.prepare(this.sql.readMany).all([JSON.stringify(rows.map((row) => row.id))]);
    // Rows come back in the order asked for, but missing ones leave gaps. For ids 4, 7, 9 and
    // results 4, 9 the position steps over 7, which stays without values.
    let position = 0;
    for (const values of found) {
      while (position < rows.length && rows[position]?.id !== values[0]) position++;
      const row = rows[position];
      if (row) this.fill(row, values);
    }
  }

  readDocuments(id: number): SqlValue[] {
    return this.owner.prepare(this.sql.documents).all([id])[0] ?? [];
  }

  private fill(row: TableRow, values: SqlValue[]): void {
    row.values = values;
    const { primaryKey } = this.shape;
    if (primaryKey) this.rowsByKey.set(values[primaryKey.index] ?? null, row);
  }

  insert(given: Record<string, unknown>): TableRow {
    const { shape, owner } = this;
    // An empty table starts at 1.
    this.nextId ??= Number(owner.prepare(this.sql.nextId).all([])[0]?.[0]);
    // Ids are not used twice, so a record made after another's deletion is never taken for it.
    const id = this.nextId++;
    const values: SqlValue[] = [id];
    for (const property of shape.stored) {
      const value = valueOrInitial(property, given[property.name]);
      values.push(toColumn(shape, property, value, owner.keyOfLink));
    }
    // The UNIQUE column detects a duplicate, so the key is looked up only after a failure; an
    // error with another cause is passed on unchanged.
    try {
      owner.prepare(this.sql.insert).run(values);
    } catch (cause) {
      const key = shape.primaryKey && (values[shape.primaryKey.index] ?? null);
      if (!key || !this.find(key)) throw cause;
      throw new Error(`A '${shape.name}' record with the key '${key}' already exists`);
    }
    const row = this.rowAt(id);
    // `values` covers every stored column, documents included, so the new row needs no read.
    this.fill(row, values);
    this.version++;
    return row;
  }

  /** Stores what changed in a row and answers the properties whose stored value differs. */
  writeChanges(row: TableRow): Property[] {
    const { shape, owner } = this;
    const changed: Property[] = [];
    for (const [property, how] of row.unwritten ?? []) {
      // For an assigned property this is already the new value, because `assign` replaced it in
      // `values`.
      const before = row.stored(property);
      const held = row.held?.[property.index];
      const stored = held === undefined ? before : toColumn(shape, property, held, owner.keyOfLink);
      // An edit in place that ended at the same text, such as an item added and removed again, is
      // not written.
      if (how === 'in place' && stored === before) continue;
      if (row.values) row.values[property.index] = stored;
      changed.push(property);
    }
    row.unwritten = null;
    if (changed.length === 0) return changed;
    const columns = changed.map((property) => `${quote(property.name)} = ?`).join(', ');
    owner
      .prepare(`UPDATE ${this.name} SET ${columns} WHERE "$row" = ?`)
      .run([...changed.map((property) => row.stored(property)), row.id]);
    this.version++;
    return changed;
  }

  remove(row: TableRow): void {
    // Comes first, so that a failing statement leaves the row usable.
    this.owner.prepare(this.sql.delete).run([row.id]);
    this.version++;
    this.drop(row);
  }

  /** The row is not there any more; its record objects say so from now on. */
  drop(row: TableRow): void {
    const { primaryKey } = this.shape;
    // Has to happen before `forget`, which clears the values that the key is taken from.
    if (primaryKey && row.values) this.rowsByKey.delete(row.values[primaryKey.index] ?? null);
    this.rows.delete(row.id);
    row.forget();
    row.isDeleted = true;
  }

  /** Undoes `drop`. */
  restore(row: TableRow): void {
    row.isDeleted = false;
    // The values stay empty, and reading them again also brings the row back into `rowsByKey`.
    this.rows.set(row.id, row);
  }

  forgetAll(): void {
    for (const row of this.rows.values()) row.forget();
  }
}

/** Finds rows as long as somebody else holds them. */
class RowCache<K> {
  private readonly references = new Map<K, WeakRef<TableRow>>();
  private sweepAt = 1000;

  /**
   * A row that has been garbage collected counts as unknown, even while its entry remains.
   */
  get(key: K): TableRow | undefined {
    return this.references.get(key)?.deref();
  }

  set(key: K, row: TableRow): void {
    if (this.references.size >= this.sweepAt) this.sweep();
    this.references.set(key, row.reference);
  }

  delete(key: K): void {
    this.references.delete(key);
  }

  values(): TableRow[] {
    return [...this.references.values()].flatMap((reference) => reference.deref() ?? []);
  }

  private sweep(): void {
    for (const [key, reference] of this.references) {
      if (!reference.deref()) this.references.delete(key);
    }
    // The limit grows with the survivors: 300 left give 1,600, so the next sweep comes after 1,300
    // more entries and its cost stays spread out.
    this.sweepAt = this.references.size * 2 + 1000;
  }
}
