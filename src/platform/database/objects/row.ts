/** One stored row: what is known of it, and the changes that wait to be written. */
import type { SqlValue } from '../driver';
import { type Holder, toLive, withoutDeleted } from './live';
import type { Row } from './record';
import type { Property, Shape } from './shape';
import type { Table } from './table';
import { type Json, type KeyOfLink, toColumn } from './values';

/** Rows that are read together when the first of them is touched. */
export interface Batch {
  rows: readonly TableRow[];
}

export class TableRow implements Row {
  readonly reference = new WeakRef<TableRow>(this);
  values: SqlValue[] | null = null;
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
    this.record ??= new this.table.recordClass(this);
    return this.record;
  }

  /** From now on another object stands for the row, so that whoever compares objects sees the change. */
  renew(changed: Iterable<Property>): void {
    this.record = null;
    if (this.held) for (const property of changed) this.held[property.index] = undefined;
  }

  forget(): void {
    this.values = null;
    this.held = null;
    this.unwritten = null;
  }

  load(): SqlValue[] {
    this.assertValid();
    const rows = this.batch?.rows.filter((row) => !row.values && !row.isDeleted) ?? [this];
    this.batch = null;
    this.table.read(rows);
    if (!this.values) throw new Error(`A '${this.table.shape.name}' record is missing in the database file`);
    return this.values;
  }

  stored(property: Property): SqlValue {
    const values = this.values ?? this.load();
    if (property.index >= values.length) values.push(...this.table.readDocuments(this.id));
    return values[property.index] ?? null;
  }

  open(property: Property): unknown {
    const held = this.held?.[property.index];
    if (typeof held === 'object' && held !== null) return withoutDeleted(held);
    const stored = this.stored(property);
    const { target, isList } = property;
    if (property.kind === 'link' && !isList) {
      return typeof stored === 'string' && target ? this.table.linked(target, stored) : null;
    }
    if (stored === null && !isList) return null;
    const json: Json = typeof stored === 'string' ? JSON.parse(stored) : null;
    const holder = new ColumnHolder(this, property);
    this.held ??= [];
    this.held[property.index] = holder.root = toLive(this.table.shape, property, json, holder);
    return holder.root;
  }

  assign(property: Property, value: unknown): void {
    this.assignAll([[property, value]]);
  }

  /** All of the values, or none when one is refused: the caller's transaction may go on without them. */
  assignAll(values: ReadonlyArray<readonly [Property, unknown]>): void {
    const { shape, owner } = this.table;
    owner.assertWritable();
    this.assertValid();
    const columns = values.map(([property, value]) => toColumn(shape, property, value, owner.keyOfLink));
    values.forEach(([property], index) => {
      this.put(property, columns[index] ?? null);
    });
  }

  private put(property: Property, stored: SqlValue): void {
    const { shape } = this.table;
    if (this.stored(property) === stored && !this.unwritten?.has(property)) return;
    if (property === shape.primaryKey) throw new Error(`The key '${shape.name}.${property.name}' cannot change`);
    if (this.values) this.values[property.index] = stored;
    if (this.held) this.held[property.index] = undefined;
    this.markChanged(property, 'assigned');
  }

  markChanged(property: Property, how: 'assigned' | 'in place'): void {
    this.unwritten ??= new Map();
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
    row.markChanged(property, 'in place');
  }

  linked(target: Shape, key: string): object | null {
    return this.row.table.linked(target, key);
  }
}
