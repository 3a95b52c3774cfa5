/** What a transaction does to the rows, and what a commit means for records that link to them. */
import type { SqlStatement, SqlValue } from '../driver';
import { quote } from './query/compile';
import type { TableRow } from './row';
import type { Property, Shape } from './shape';
import type { Table } from './table';

export interface TableChanges {
  readonly inserted: Set<TableRow>;
  readonly updated: Map<TableRow, Set<Property>>;
  /** With the keys that the rows had. */
  readonly deleted: Map<TableRow, SqlValue>;
}

export class Changes {
  private byTable = new Map<Table, TableChanges>();
  /** The keys of all records that were deleted, also of those that the transaction had made itself. */
  private removedKeys = new Map<Table, Set<SqlValue>>();

  of(table: Table): TableChanges {
    const known = this.byTable.get(table);
    if (known) return known;
    const changes: TableChanges = { inserted: new Set(), updated: new Map(), deleted: new Map() };
    this.byTable.set(table, changes);
    return changes;
  }

  noteUpdate(row: TableRow, properties: Iterable<Property>): void {
    const { inserted, updated } = this.of(row.table);
    // For everybody else a record of this very transaction is simply new.
    if (inserted.has(row)) return;
    const known = updated.get(row) ?? new Set();
    for (const property of properties) known.add(property);
    if (known.size > 0) updated.set(row, known);
  }

  noteDeletion(row: TableRow): void {
    const { table, key } = row;
    const { inserted, updated, deleted } = this.of(table);
    if (!inserted.delete(row)) deleted.set(row, key);
    updated.delete(row);
    this.removedKeys.set(table, (this.removedKeys.get(table) ?? new Set()).add(key));
  }

  /** Whether another record had the row's key before, in this transaction. */
  isAnew({ table, key }: TableRow): boolean {
    return this.removedKeys.get(table)?.has(key) === true;
  }

  /** Rows that look otherwise to records that link to them: changed ones, and those that took over a deleted one's key. */
  changedTargets(table: Table): TableRow[] {
    const { inserted, updated } = this.of(table);
    const anew = this.removedKeys.has(table) ? [...inserted].filter((row) => this.isAnew(row)) : [];
    return [...updated.keys(), ...anew];
  }

  removed(): Array<[table: Table, keys: ReadonlySet<SqlValue>]> {
    return [...this.removedKeys];
  }

  /** The changed types, as they are now. */
  list(): Array<[table: Table, changes: TableChanges]> {
    return [...this.byTable].filter(
      ([, { inserted, updated, deleted }]) => inserted.size + updated.size + deleted.size > 0,
    );
  }

  /** Hands over what there is, and starts anew. */
  take(): ReadonlyMap<Table, TableChanges> {
    const taken = new Map(this.list());
    this.byTable = new Map();
    this.removedKeys = new Map();
    return taken;
  }
}

interface Link {
  readonly owner: Table;
  readonly property: Property;
}

/** Finds the records that link to others. */
export class Links {
  private readonly known = new Map<Shape, readonly Link[]>();

  constructor(
    private readonly shapes: ReadonlyMap<string, Shape>,
    private readonly database: { tableOf(type: string): Table; prepare(sql: string): SqlStatement },
  ) {}

  /** What is gone leaves the records that link to it: one made later under its key is another one. */
  unlinkDeleted(changes: Changes): void {
    for (const [{ shape }, keys] of changes.removed()) {
      for (const [row, property] of this.linking(shape, [...keys])) row.assign(property, row.open(property));
    }
  }

  /** Whoever shows a record also shows what it links to: a change there is a change here. */
  noteLinking(changes: Changes): void {
    const changed = changes.list().flatMap(([table]) => {
      const keys = changes.changedTargets(table).map((row) => row.key);
      return this.linking(table.shape, keys);
    });
    for (const [row, property] of changed) changes.noteUpdate(row, [property]);
  }

  /** Lists that were read while a record was missing have lost it: they are read anew. */
  rereadLinksTo(target: Shape): void {
    for (const { owner, property } of this.linksTo(target)) owner.forgetHeld(property);
  }

  private linking(target: Shape, keys: readonly SqlValue[]): Array<[row: TableRow, property: Property]> {
    if (keys.length === 0) return [];
    const among = JSON.stringify(keys);
    return this.linksTo(target).flatMap((link) =>
      this.rowsWith(link, among).map((row): [TableRow, Property] => [row, link.property]),
    );
  }

  private rowsWith({ owner, property }: Link, keys: string): TableRow[] {
    const column = `t.${quote(property.name)}`;
    const isAmong = 'IN (SELECT value FROM json_each(?))';
    const condition = property.isList
      ? `EXISTS (SELECT 1 FROM json_each(${column}) AS e WHERE e.value ${isAmong})`
      : `${column} ${isAmong}`;
    const rows = this.database.prepare(`SELECT t."$row" FROM ${owner.name} AS t WHERE ${condition}`).all([keys]);
    return rows.map(([id]) => owner.rowAt(Number(id)));
  }

  private linksTo(target: Shape): readonly Link[] {
    const known = this.known.get(target);
    if (known) return known;
    const found = [...this.shapes.values()].flatMap((shape) => {
      const properties = shape.isEmbedded ? [] : shape.properties;
      return properties
        .filter((property) => property.kind === 'link' && property.target === target)
        .map((property) => ({ owner: this.database.tableOf(shape.name), property }));
    });
    this.known.set(target, found);
    return found;
  }
}
