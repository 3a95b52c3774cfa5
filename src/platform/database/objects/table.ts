/** The rows of one record type: how they are found, written and shared. */
import type { SqlStatement, SqlValue } from '../driver';
import { quote } from './query/compile';
import { buildRecordClass } from './record';
import { TableRow } from './row';
import { RowCache } from './rowCache';
import { isDocument, isStructured, type Property, type Shape } from './shape';
import { type KeyOfLink, toColumn, valueOrInitial } from './values';

/** What a table needs of the database around it. */
export interface TableOwner {
  readonly isClosed: boolean;
  /** Throws outside a write transaction. */
  assertWritable(): void;
  prepare(sql: string): SqlStatement;
  /** The row is written before the next query, or at the commit. */
  noteChange(row: TableRow): void;
  tableOf(type: string): Table;
  readonly keyOfLink: KeyOfLink;
}

const COLUMN_TYPES: Partial<Record<Property['kind'], string>> = {
  int: 'INTEGER',
  bool: 'INTEGER',
  date: 'INTEGER',
  float: 'REAL',
  double: 'REAL',
  decimal128: 'REAL',
};

export class Table {
  readonly recordClass;
  /** Counts the writes, so that results know when to look again. */
  version = 0;
  private readonly sql: Readonly<
    Record<'find' | 'read' | 'readMany' | 'documents' | 'insert' | 'delete' | 'nextId', string>
  >;
  private nextId: number | null = null;
  /** The key that was last looked for in vain: whoever writes a new record asks for it more than once. */
  private absentKey: SqlValue = null;
  private readonly rows = new RowCache<number>();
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
      const type = isStructured(property) ? 'TEXT' : (COLUMN_TYPES[property.kind] ?? 'TEXT');
      return `${quote(property.name)} ${type}${property === shape.primaryKey ? ' NOT NULL UNIQUE' : ''}`;
    });
    const indexed = shape.properties.filter((property) => property.isIndexed && property !== shape.primaryKey);
    return [
      `CREATE TABLE ${quote(name)} ("$row" INTEGER PRIMARY KEY, ${columns.join(', ')})`,
      ...indexed.map(
        (property) => `CREATE INDEX ${quote(`${name}.${property.name}`)} ON ${quote(name)} (${quote(property.name)})`,
      ),
    ];
  }

  rowAt(id: number): TableRow {
    const known = this.rows.get(id);
    if (known) return known;
    const row = new TableRow(this, id);
    this.rows.set(id, row);
    return row;
  }

  find(key: SqlValue): TableRow | null {
    const known = this.rowsByKey.get(key);
    if (known && !known.isDeleted) return known;
    if (key !== null && key === this.absentKey) return null;
    const { primaryKey, name } = this.shape;
    if (!primaryKey) throw new Error(`'${name}' has no primary key`);
    const [values] = this.owner.prepare(this.sql.find).all([key]);
    this.absentKey = values ? null : key;
    if (!values) return null;
    const row = this.rowAt(Number(values[0]));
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
    this.nextId ??= Number(owner.prepare(this.sql.nextId).all([])[0]?.[0]);
    // Ids are not used twice, so a record made after another's deletion is never taken for it.
    const id = this.nextId++;
    this.absentKey = null;
    const values: SqlValue[] = [id];
    for (const property of shape.stored) {
      const value = valueOrInitial(property, given[property.name]);
      values.push(toColumn(shape, property, value, owner.keyOfLink));
    }
    try {
      owner.prepare(this.sql.insert).run(values);
    } catch (cause) {
      const key = shape.primaryKey && (values[shape.primaryKey.index] ?? null);
      if (!key || !this.find(key)) throw cause;
      throw new Error(`A '${shape.name}' record with the key '${key}' already exists`);
    }
    const row = this.rowAt(id);
    this.fill(row, values);
    this.version++;
    return row;
  }

  /** Stores what changed in a row and answers the properties whose stored value differs. */
  writeChanges(row: TableRow): Property[] {
    const { shape, owner } = this;
    const changed: Property[] = [];
    for (const [property, how] of row.unwritten ?? []) {
      const before = row.stored(property);
      const held = row.held?.[property.index];
      const stored = held === undefined ? before : toColumn(shape, property, held, owner.keyOfLink);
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
    this.owner.prepare(this.sql.delete).run([row.id]);
    this.version++;
    this.drop(row);
  }

  /** The row is not there any more; its record objects say so from now on. */
  drop(row: TableRow): void {
    this.rows.delete(row.id);
    row.forget();
    row.isDeleted = true;
  }

  /** Undoes `drop`. */
  restore(row: TableRow): void {
    this.absentKey = null;
    row.isDeleted = false;
    this.rows.set(row.id, row);
  }

  /** Lists that wait to be written stay: nothing else knows their changes. */
  forgetHeld(property: Property): void {
    for (const { held, unwritten } of this.rows.values()) {
      if (held && !unwritten?.has(property)) held[property.index] = undefined;
    }
  }

  forgetAll(): void {
    for (const row of this.rows.values()) row.forget();
  }
}
