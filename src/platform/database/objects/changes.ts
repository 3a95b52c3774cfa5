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
    const { inserted, updated, deleted } = this.of(row.table);
    if (!inserted.delete(row)) deleted.set(row, row.key);
    updated.delete(row);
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
    return taken;
  }
}

interface Link {
  readonly owner: Table;
  readonly property: Property;
  /** False once it is known that no such link leads to a record that is gone: new records then need no search. */
  mayDangle: boolean;
}

/** Finds the records that link to others. */
export class Links {
  private readonly known = new Map<Shape, readonly Link[]>();

  constructor(
    private readonly shapes: ReadonlyMap<string, Shape>,
    private readonly database: { tableOf(type: string): Table; prepare(sql: string): SqlStatement },
  ) {}

  /**
   * Whoever shows a record also shows what it links to: a change there is a change here, and
   * so is a record that comes back under a key that is still linked to.
   */
  noteLinking(changes: Changes): void {
    const changed = changes.list().flatMap(([{ shape }, { inserted, updated, deleted }]) =>
      this.linksTo(shape).map((link) => {
        const present = [...(link.mayDangle ? inserted : []), ...updated.keys()].map((row) => row.key);
        return { link, keys: [...present, ...deleted.values()], hasDeleted: deleted.size > 0 };
      }),
    );
    for (const { link, keys, hasDeleted } of changed) {
      if (keys.length === 0) continue;
      const rows = this.rowsWith(link, JSON.stringify(keys));
      for (const row of rows) changes.noteUpdate(row, [link.property]);
      link.mayDangle = (hasDeleted && rows.length > 0) || (link.mayDangle && this.hasDangling(link));
    }
  }

  /** Whether a record links to one that is gone. */
  private hasDangling({ owner, property }: Link): boolean {
    const { target, isList } = property;
    if (!target?.primaryKey) return false;
    const column = `t.${quote(property.name)}`;
    const [source, key] = isList ? [`, json_each(${column}) AS e`, 'e.value'] : ['', column];
    const isThere = `SELECT 1 FROM ${this.database.tableOf(target.name).name} WHERE ${quote(target.primaryKey.name)} = ${key}`;
    const sql = `SELECT 1 FROM ${owner.name} AS t${source} WHERE ${key} IS NOT NULL AND NOT EXISTS (${isThere}) LIMIT 1`;
    return this.database.prepare(sql).all([]).length > 0;
  }

  /** Lists that were read while a record was missing have lost it: they are read anew. */
  rereadLinksTo(target: Shape): void {
    for (const { owner, property } of this.linksTo(target)) owner.forgetHeld(property);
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
        .map((property) => ({ owner: this.database.tableOf(shape.name), property, mayDangle: true }));
    });
    this.known.set(target, found);
    return found;
  }
}
