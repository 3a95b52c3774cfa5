/**
 * Live results: an array to its reader, a query underneath.
 *
 * The query answers row ids only. Record objects are made as far as somebody looks, and
 * the rows behind them are read in small batches when a property is touched.
 */
import type { SqlValue } from './driver';
import type { Filter, Selection, SortKey } from './query/compile';
import type { Property } from './shape';
import type { Table, TableRow } from './table';
import type { CollectionChanges, Results, ResultsListener } from './types';

/** What one commit did to the rows of a table. */
export interface TableChanges {
  readonly inserted: Set<TableRow>;
  readonly updated: Map<TableRow, Set<Property>>;
  /** With the keys that the rows had. */
  readonly deleted: Map<TableRow, SqlValue>;
}

export type Changes = ReadonlyMap<Table, TableChanges>;

/** What results need of the database around them. */
export interface ResultsOwner {
  /** Writes pending changes, so that a query sees them. */
  settle(): void;
  select(table: Table, selection: Selection, filters: readonly Filter[], among?: readonly number[]): number[];
  selectionOf(table: Table, filters: readonly Filter[], sorting: readonly SortKey[]): Selection;
  tableOf(type: string): Table;
  /** Views that are told of commits. */
  readonly followers: Set<View>;
}

interface Subscription {
  readonly listener: ResultsListener<unknown>;
  /** Only changes of these properties count; null for all. */
  readonly watched: ReadonlySet<string> | null;
}

/** Rows read at once: enough to spread a statement's fixed cost, few enough for a glance at the first. */
const BATCH = 16;
/** With more changed rows than this, looking again at all costs no more than asking about each. */
const FEW = 50;

type ArrayMethod = (this: unknown[], ...values: unknown[]) => unknown;
const ARRAY_METHODS = new Map<string | symbol, ArrayMethod>(
  Reflect.ownKeys(Array.prototype).flatMap((name) => {
    const method: unknown = Reflect.get(Array.prototype, name);
    return typeof method === 'function' && name !== 'constructor' ? [[name, method as ArrayMethod]] : [];
  }),
);

export class View implements ProxyHandler<object[]> {
  readonly results: Results<unknown>;
  /** The proxy's target: as long as the results, filled as far as somebody looked. */
  private readonly records: object[] = [];
  private readonly selection: Selection;
  private readonly linkedTables: readonly Table[];
  private ids: readonly number[] = [];
  private version = -1;
  private readonly subscriptions = new Map<unknown, Subscription>();
  /** What the listeners were last told of, by id. */
  private told: ReadonlyMap<number, number> = new Map();
  private readonly own: Readonly<Record<string, unknown>>;

  constructor(
    private readonly owner: ResultsOwner,
    private readonly table: Table,
    private readonly filters: readonly Filter[] = [],
    private readonly sorting: readonly SortKey[] = [],
  ) {
    this.selection = owner.selectionOf(table, filters, sorting);
    this.linkedTables = [...this.selection.linkedTypes].map((type) => owner.tableOf(type));
    this.results = new Proxy(this.records, this) as unknown as Results<unknown>;
    this.own = {
      filtered: (text: string, ...args: unknown[]) =>
        new View(owner, table, [...filters, { text, args }], sorting).results,
      sorted: (order: SortOrder, descending?: boolean) =>
        // An earlier order still decides between equals.
        new View(owner, table, filters, [...readOrder(order, descending), ...sorting]).results,
      addListener: this.addListener,
      removeListener: this.removeListener,
      removeAllListeners: this.removeAllListeners,
    };
  }

  get(_records: object[], name: string | symbol): unknown {
    if (typeof name === 'string') {
      const own = this.own[name];
      if (own) return own;
      this.refresh();
      if (name === 'length') return this.ids.length;
      const index = Number(name);
      if (Number.isInteger(index)) return this.recordAt(index);
    }
    const method = ARRAY_METHODS.get(name);
    // A copy, so that a loop that writes or deletes still meets every record it started with.
    return method
      ? (...values: unknown[]) => method.apply(this.copyFor(name, values), values)
      : Reflect.get(this.records, name);
  }

  has(records: object[], name: string | symbol): boolean {
    this.fill();
    return Reflect.has(records, name) || (typeof name === 'string' && name in this.own);
  }

  ownKeys(records: object[]): Array<string | symbol> {
    this.fill();
    return Reflect.ownKeys(records);
  }

  getOwnPropertyDescriptor(records: object[], name: string | symbol): PropertyDescriptor | undefined {
    this.fill();
    return Reflect.getOwnPropertyDescriptor(records, name);
  }

  set(): never {
    throw new Error('Results are read-only');
  }

  defineProperty(): never {
    return this.set();
  }

  deleteProperty(): never {
    return this.set();
  }

  private recordAt(index: number): object | undefined {
    const known = this.records[index];
    if (known || index < 0 || index >= this.ids.length) return known;
    const start = index - (index % BATCH);
    this.fill(start, start + BATCH);
    return this.records[index];
  }

  /** A part is filled for `slice`, which long lists are paged with; everything for the rest. */
  private copyFor(name: string | symbol, [from, to]: readonly unknown[]): object[] {
    const isPage = name === 'slice' && typeof from === 'number' && typeof to === 'number' && from >= 0 && to >= 0;
    if (isPage) this.fill(from, to);
    else this.fill();
    return this.records.slice();
  }

  private fill(from = 0, to = Number.POSITIVE_INFINITY): void {
    this.refresh();
    const { ids, records, table } = this;
    const end = Math.min(to, ids.length);
    let batch: { rows: TableRow[] } = { rows: [] };
    for (let index = from; index < end; index++) {
      if (records[index]) continue;
      const row = table.rowAt(ids[index] ?? 0);
      records[index] = row.current;
      if (row.values) continue;
      if (batch.rows.length >= BATCH) batch = { rows: [] };
      batch.rows.push(row);
      row.batch = batch;
    }
  }

  /** Looks again when a write touched a type that the query reads. */
  private refresh(): void {
    this.owner.settle();
    const version = this.currentVersion();
    if (version !== this.version) this.show(this.look(), version);
  }

  private currentVersion(): number {
    return this.linkedTables.reduce((sum, { version }) => sum + version, this.table.version);
  }

  private look(among?: readonly number[]): number[] {
    return this.owner.select(this.table, this.selection, this.filters, among);
  }

  private show(ids: readonly number[], version: number): void {
    this.ids = ids;
    this.version = version;
    this.records.length = 0;
    this.records.length = ids.length;
  }

  private readonly addListener = (listener: ResultsListener<unknown>, keyPaths?: readonly string[]): void => {
    if (this.subscriptions.size === 0) {
      this.refresh();
      this.told = indexOfEach(this.ids);
      this.owner.followers.add(this);
    }
    // A change below a property is a change of the property.
    const watched = keyPaths ? new Set(keyPaths.map((path) => path.split('.')[0] ?? path)) : null;
    this.subscriptions.set(listener, { listener, watched });
  };

  private readonly removeListener = (listener: ResultsListener<unknown>): void => {
    this.subscriptions.delete(listener);
    if (this.subscriptions.size === 0) this.owner.followers.delete(this);
  };

  private readonly removeAllListeners = (): void => {
    this.subscriptions.clear();
    this.owner.followers.delete(this);
  };

  /** Compares with what the listeners know, and tells them the difference. */
  tell(changes: Changes, report: (work: () => void) => void): void {
    const own = changes.get(this.table);
    const isLinkChanged = this.linkedTables.some((table) => changes.has(table));
    if (!own && !isLinkChanged) return;

    const before = this.told;
    const version = this.currentVersion();
    if (isLinkChanged || (own && this.mayDiffer(own))) {
      if (version !== this.version) this.show(this.look(), version);
      this.told = indexOfEach(this.ids);
    }
    const after = this.told;
    const updated = [...(own?.updated ?? [])].filter(([row]) => after.has(row.id) && before.has(row.id));
    if (version !== this.version) {
      // The same rows in the same order: only the changed ones get a new object.
      for (const [row] of updated) delete this.records[after.get(row.id) ?? 0];
      this.version = version;
    }
    const { insertions, deletions } = before === after ? NOTHING : compare(before, after, updated);
    const inserted = new Set(insertions);
    for (const { listener, watched } of [...this.subscriptions.values()]) {
      const modifications = updated
        .filter(([, properties]) => !watched || [...properties].some(({ name }) => watched.has(name)))
        .map(([row]) => after.get(row.id) ?? 0)
        .filter((index) => !inserted.has(index))
        .sort((one, other) => one - other);
      if (insertions.length + deletions.length + modifications.length === 0) continue;
      report(() => listener(this.results, { insertions, modifications, deletions }));
    }
  }

  /** Whether other rows are shown now, or in another order. */
  private mayDiffer({ inserted, updated, deleted }: TableChanges): boolean {
    const { reads } = this.selection;
    if ([...deleted.keys()].some((row) => this.told.has(row.id))) return true;
    const candidates = [...inserted].map((row) => row.id);
    for (const [row, properties] of updated) {
      if ([...properties].some(({ index }) => reads.has(index))) candidates.push(row.id);
    }
    if (candidates.length === 0) return false;
    if (candidates.length > FEW) return true;
    const matching = new Set(this.look(candidates));
    return candidates.some(
      (id) => matching.has(id) !== this.told.has(id) || (matching.has(id) && this.sorting.length > 0),
    );
  }
}

const NOTHING: CollectionChanges = { insertions: [], modifications: [], deletions: [] };

const indexOfEach = (ids: readonly number[]): ReadonlyMap<number, number> =>
  new Map(ids.map((id, index) => [id, index]));

function compare(
  before: ReadonlyMap<number, number>,
  after: ReadonlyMap<number, number>,
  updated: ReadonlyArray<readonly [row: TableRow, properties: unknown]>,
) {
  const stayed = [...after.keys()].filter((id) => before.has(id));
  const previously = [...before.keys()].filter((id) => after.has(id));
  // A record that took another place has left the old one and entered the new one.
  const hasMoved = stayed.some((id, index) => id !== previously[index]);
  const moved = new Set(hasMoved ? updated.map(([row]) => row.id) : []);
  const missingFrom = (from: ReadonlyMap<number, number>, other: ReadonlyMap<number, number>) =>
    [...from].filter(([id]) => !other.has(id) || moved.has(id)).map(([, index]) => index);
  return { insertions: missingFrom(after, before), deletions: missingFrom(before, after) };
}

type SortOrder = string | ReadonlyArray<string | readonly [property: string, descending: boolean]>;

function readOrder(order: SortOrder, descending = false): SortKey[] {
  if (typeof order === 'string') return [{ path: order, descending }];
  return order.map((key) =>
    typeof key === 'string' ? { path: key, descending: false } : { path: key[0], descending: key[1] },
  );
}
