/**
 * The records of the backend: rows by model, each with its owner and the moment of its last
 * change, which is what a device's cursor is compared with.
 *
 * No two changes share a moment, so a cursor cuts any list of changes at one place only.
 */
import { isObject, type PlainObject } from '@/core/util/objects';

export interface Row {
  id: string;
  /** The model's name on the wire, in lower case. */
  _model: string;
  [field: string]: unknown;
}

/** The object in a row's field; an empty one where there is none. */
export const partOf = (row: PlainObject, name: string): PlainObject => {
  const part = row[name];
  return isObject(part) ? part : {};
};

export interface StoredRow {
  row: Row;
  /** The person who alone may see the row; null for rows that everybody gets. */
  owner: string | null;
  changedAt: number;
}

export interface Page {
  rows: Row[];
  syncUntil: number;
  partial: boolean;
}

export class Records {
  private readonly models = new Map<string, Map<string, StoredRow>>();
  private latest = 0;

  /** Called after every change. */
  onChange: () => void = () => undefined;

  private model(name: string): Map<string, StoredRow> {
    const known = this.models.get(name);
    if (known) return known;
    const created = new Map<string, StoredRow>();
    this.models.set(name, created);
    return created;
  }

  /** Lays the fields over the stored row, or stores a new one; the last write of a field wins. */
  put(row: Row, owner: string | null, now = Date.now()): Row {
    const rows = this.model(row._model);
    const stored = rows.get(row.id);
    const changedAt = Math.max(now, this.latest + 1);
    this.latest = changedAt;
    const modifiedAt = new Date(changedAt).toISOString();
    const merged: Row = { createdAt: modifiedAt, ...stored?.row, ...row, modifiedAt };
    rows.set(row.id, { row: merged, owner: stored ? stored.owner : owner, changedAt });
    this.onChange();
    return merged;
  }

  /** The row stays as a mark, so that every device learns of the deletion. */
  remove(model: string, id: string): void {
    const stored = this.model(model).get(id);
    if (stored && !stored.row.deletedAt)
      this.put({ id, _model: model, deletedAt: new Date().toISOString() }, stored.owner);
  }

  find(model: string, id: string): StoredRow | undefined {
    return this.model(model).get(id);
  }

  all(model: string): StoredRow[] {
    return [...this.model(model).values()];
  }

  live(model: string, owner: string): Row[] {
    return this.all(model)
      .filter((stored) => stored.owner === owner && !stored.row.deletedAt)
      .map((stored) => stored.row);
  }

  /**
   * What changed after the cursor, oldest first. A first request (cursor 0) is spared the
   * marks of deleted rows. `askedAt` is when the device asked: what it changes later must
   * count as newer than the answer's cursor.
   */
  changes(query: {
    model: string;
    after: number;
    limit: number;
    askedAt: number;
    sees: (stored: StoredRow) => boolean;
  }): Page {
    const changed = this.all(query.model)
      .filter(({ row, changedAt }) => changedAt > query.after && (query.after > 0 || !row.deletedAt))
      .filter(query.sees)
      .sort((a, b) => a.changedAt - b.changedAt);
    const page = changed.slice(0, query.limit);
    const last = page.at(-1)?.changedAt ?? 0;
    const partial = changed.length > page.length;
    const syncUntil = partial ? last : Math.max(last, query.askedAt);
    this.latest = Math.max(this.latest, syncUntil);
    return { rows: page.map((stored) => stored.row), syncUntil, partial };
  }

  snapshot(): StoredRow[] {
    return [...this.models.values()].flatMap((rows) => [...rows.values()]);
  }

  restore(rows: readonly StoredRow[]): void {
    for (const stored of rows) {
      this.model(stored.row._model).set(stored.row.id, stored);
      this.latest = Math.max(this.latest, stored.changedAt);
    }
  }
}
