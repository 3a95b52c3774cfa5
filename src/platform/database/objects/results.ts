/**
 * Live results: an array to its reader, a query underneath.
 *
 * The query answers row ids only. Record objects are made as far as somebody looks, and
 * the rows behind them are read in small batches when a property is touched.
 */
import type { CollectionChanges, Results, ResultsListener } from '../types';
import type { TableChanges } from './changes';
import type { Filter, Selection, SortKey } from './query/compile';
import type { TableRow } from './row';
import type { Property } from './shape';
import type { Table } from './table';

/** What results need of the database around them. */
export interface ResultsOwner {
  /** Writes pending changes, so that a query sees them. */
  settle(): void;
  select(selection: Selection, filters: readonly Filter[], among?: readonly number[]): number[];
  selectionOf(table: Table, filters: readonly Filter[], sorting: readonly SortKey[]): Selection;
  tableOf(type: string): Table;
  /** Views with listeners are told of commits. */
  readonly news: { readonly views: Set<View> };
}

interface Subscription {
  readonly listener: ResultsListener<unknown>;
  /** Only changes of these properties count; null for all. */
  readonly watched: ReadonlySet<string> | null;
}

/** Rows read at once: few for a glance at one of them, more where all are asked for. */
const SMALL_BATCH = 16;
const BATCH = 64;
/** With more changed rows than this, looking again at all costs no more than asking about each. */
const FEW = 50;

type ArrayMethod = (this: unknown[], ...values: unknown[]) => unknown;
const CHANGING = ['push', 'pop', 'shift', 'unshift', 'splice', 'sort', 'reverse', 'fill', 'copyWithin'];
const READING = new Map<string | symbol, ArrayMethod>(
  Reflect.ownKeys(Array.prototype).flatMap((name) => {
    const method: unknown = Reflect.get(Array.prototype, name);
    const isReading = typeof method === 'function' && name !== 'constructor' && !CHANGING.includes(String(name));
    return isReading ? [[name, method as ArrayMethod]] : [];
  }),
);

const OPERATIONS = new Set(['filtered', 'sorted', 'addListener', 'removeListener', 'removeAllListeners']);

export class View implements ProxyHandler<object[]> {
  readonly results: Results<unknown>;
  /** The proxy's target: as long as the results, filled as far as somebody looked. */
  private readonly records: object[] = [];
  private readonly selection: Selection;
  private readonly linkedTables: readonly Table[];
  private ids: readonly number[] = [];
  private version = -1;
  private readonly subscriptions = new Map<unknown, Subscription>();
  /** What the listeners were last told of: the ids, and the place of each. */
  private toldIds: readonly number[] = [];
  private told: ReadonlyMap<number, number> = new Map();
  private own: Readonly<Record<string, unknown>> | null = null;

  constructor(
    private readonly owner: ResultsOwner,
    private readonly table: Table,
    private readonly filters: readonly Filter[] = [],
    private readonly sorting: readonly SortKey[] = [],
  ) {
    this.selection = owner.selectionOf(table, filters, sorting);
    this.linkedTables = [...this.selection.linkedTypes].map((type) => owner.tableOf(type));
    this.results = new Proxy(this.records, this) as unknown as Results<unknown>;
  }

  /** What results offer beside an array's reading methods. */
  private operations(): Readonly<Record<string, unknown>> {
    const { owner, table, filters, sorting } = this;
    return {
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

  get(records: object[], name: string | symbol): unknown {
    const method = READING.get(name);
    // A copy, so that a loop that writes or deletes still meets every record it started with.
    if (method) return (...values: unknown[]) => method.apply(this.copyFor(name, values), values);
    if (typeof name === 'symbol') return Reflect.get(records, name);
    if (OPERATIONS.has(name)) {
      this.own ??= this.operations();
      return this.own[name];
    }
    this.refresh();
    return /^\d+$/.test(name) ? this.recordAt(Number(name)) : Reflect.get(records, name);
  }

  has(records: object[], name: string | symbol): boolean {
    this.fill();
    return Reflect.has(records, name) || OPERATIONS.has(String(name));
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
    const start = index - (index % SMALL_BATCH);
    this.fill(start, start + SMALL_BATCH);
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
    return this.owner.select(this.selection, this.filters, among);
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
      this.noteTold();
      this.owner.news.views.add(this);
    }
    // A change below a property is a change of the property.
    const watched = keyPaths ? new Set(keyPaths.map((path) => path.split('.')[0] ?? path)) : null;
    this.subscriptions.set(listener, { listener, watched });
  };

  private readonly removeListener = (listener: ResultsListener<unknown>): void => {
    this.subscriptions.delete(listener);
    if (this.subscriptions.size === 0) this.owner.news.views.delete(this);
  };

  private readonly removeAllListeners = (): void => {
    this.subscriptions.clear();
    this.owner.news.views.delete(this);
  };

  private noteTold(): void {
    this.toldIds = this.ids;
    this.told = new Map(this.ids.map((id, index) => [id, index]));
  }

  /** Compares with what the listeners know, and tells them the difference. */
  tell(changes: ReadonlyMap<Table, TableChanges>, report: (work: () => void) => void): void {
    const own = changes.get(this.table);
    const isLinkChanged = this.linkedTables.some((table) => changes.has(table));
    if (!own && !isLinkChanged) return;

    const before = this.told;
    const version = this.currentVersion();
    if (isLinkChanged || (own && this.mayDiffer(own))) {
      this.show(this.look(), version);
      this.noteTold();
    }
    const after = this.told;
    const updated: Array<[row: TableRow, properties: ReadonlySet<Property>]> = [];
    for (const entry of own?.updated ?? []) {
      if (after.has(entry[0].id) && before.has(entry[0].id)) updated.push(entry);
    }
    // Still the same rows in the same order, unless somebody looked in the middle of the write.
    if (version !== this.version && this.ids === this.toldIds) {
      for (const [row] of updated) delete this.records[after.get(row.id) ?? 0];
      this.version = version;
    }
    if (before === after && updated.length === 0) return;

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
    const { told } = this;
    for (const row of deleted.keys()) if (told.has(row.id)) return true;
    const candidates: number[] = [];
    for (const row of inserted) candidates.push(row.id);
    for (const [row, properties] of updated) if (this.reads(properties)) candidates.push(row.id);
    if (candidates.length === 0) return false;
    if (candidates.length > FEW) return true;
    const matching = new Set(this.look(candidates));
    return candidates.some((id) => matching.has(id) !== told.has(id) || (matching.has(id) && this.sorting.length > 0));
  }

  /** Whether one of the properties decides what is shown, or where. */
  private reads(properties: ReadonlySet<Property>): boolean {
    for (const { index } of properties) if (this.selection.reads.has(index)) return true;
    return false;
  }
}

const NOTHING: CollectionChanges = { insertions: [], modifications: [], deletions: [] };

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
