/** Tells everybody who listens of each commit, in the order of the commits. */
import type { SqlValue } from '../driver';
import type { TableChanges } from './changes';
import type { View } from './results';
import type { Table } from './table';

type Commit = ReadonlyMap<Table, TableChanges>;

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

export class News {
  readonly views = new Set<View>();
  readonly changeListeners = new Set<(types: ReadonlySet<string>) => void>();
  private readonly recordListeners = new Map<string, Set<{ listener: () => void }>>();
  private readonly untold: Commit[] = [];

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

  /** A listener that writes has its own commit told after this one, to everybody in the same order. */
  publish(commit: Commit): void {
    this.untold.push(commit);
    if (this.untold.length > 1) return;
    for (let next = this.untold[0]; next; next = this.untold[0]) {
      this.tell(next);
      this.untold.shift();
    }
  }

  /** For a database that closes. */
  end(): void {
    this.views.clear();
    this.changeListeners.clear();
    this.recordListeners.clear();
  }

  private tell(commit: Commit): void {
    // Whoever leaves while the others are told is told no more.
    for (const view of [...this.views]) if (this.views.has(view)) view.tell(commit, isolated);
    if (this.recordListeners.size > 0) {
      for (const [table, changes] of commit) {
        for (const key of keysIn(changes)) this.tellOfRecord(placeOf(table.shape.name, key));
      }
    }
    const types = new Set([...commit.keys()].map((table) => table.shape.name));
    for (const listener of [...this.changeListeners]) isolated(() => listener(types));
  }

  private tellOfRecord(place: string): void {
    for (const { listener } of [...(this.recordListeners.get(place) ?? [])]) isolated(listener);
  }
}

function keysIn({ inserted, updated, deleted }: TableChanges): SqlValue[] {
  // A listener before may have deleted a record since, which is news of its own.
  const present = [...inserted, ...updated.keys()].filter((row) => row.isValid);
  return [...present.map((row) => row.key), ...deleted.values()];
}
