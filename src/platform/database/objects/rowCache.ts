/*
 * Maps keys to weak references, so an entry may outlive its row: reads then answer undefined or
 * skip it. Sweeps, started by `set`, clear such leftovers.
 */
import type { TableRow } from './row';

/** Finds rows as long as somebody else holds them. */
export class RowCache<K> {
  private readonly references = new Map<K, WeakRef<TableRow>>();
  private sweepAt = 1000;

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
    // With 200 rows alive, the next sweep waits for 1400 entries.
    this.sweepAt = this.references.size * 2 + 1000;
  }
}
