/**
 * Some things have one record only: the document of a card's widget, the person's preferences.
 * The device makes it with an id of its own, and the server answers with the id that it has for
 * the same thing. The server's record then takes the place of the device's, its twin.
 */
import { getModelClass } from '@/data/database/models';
import { changedMembers, DELETED_MARKER, type Row } from '@/data/records/base/rows';
import type { Database, Stored } from '@/platform/database/types';

type Query = readonly [condition: string, ...values: unknown[]];

/** Finds the twins of a row. */
const TWINS: Readonly<Record<string, (row: Row) => Query | null>> = {
  UserSettings: ({ id }) => ['id != $0', id],
  WidgetData: ({ id, key, cardId }) =>
    key && cardId ? ['id != $0 && key == $1 && cardId == $2', id, key, cardId] : null,
};

interface Twin {
  deletedAt: Date | null;
  _delta: readonly string[];
}

/** What the server's row must not undo. */
interface TakenOver {
  /** With the members that were changed on the twin. */
  readonly row: Row;
  /** In their stored form. */
  readonly values: Row;
  /** Their names, for the record's list of changes. */
  readonly delta: readonly string[];
}

function unsentOf(type: string, row: Row, twin: Stored<Twin>): TakenOver {
  const { _delta } = twin;
  // What the server has deleted of the twin is not the person's doing.
  const deletedAt = _delta.includes(DELETED_MARKER) ? twin.deletedAt : null;
  const whole = _delta.filter((name) => changedMembers(_delta, name).length === 0);
  const isChanged = ([name]: [string, unknown]): boolean => whole.includes(name.replace(/^_/, ''));
  const changed = Object.entries(twin.toJSON()).filter(isChanged);
  const merged = getModelClass(type)?.overKnown(row, twin) ?? row;
  return { row: merged, values: { ...Object.fromEntries(changed), deletedAt }, delta: [..._delta] };
}

/**
 * Removes the twins of a row, inside a transaction, and answers what they had left to upload.
 * `known` is what the device already has of the row's own record. Null when there is nothing to
 * write: only a live row takes another's place, and the mark of a deleted one may come after it.
 */
export function takeOverTwins(
  database: Database,
  type: string,
  row: Row,
  known: { readonly deletedAt?: Date | null } | null,
): TakenOver | null {
  const nothing: TakenOver = { row, values: {}, delta: [] };
  const query = TWINS[type]?.(row);
  const twins = query ? [...database.objects<Twin>(type).filtered(...query)] : [];
  if (twins.length === 0) return nothing;
  if (row.deletedAt) return known ? nothing : null;

  const unsent = twins.filter(({ _delta }) => _delta.length > 0);
  const live = unsent.find(({ deletedAt }) => !deletedAt);
  const isLive = known !== null && !known.deletedAt;
  const latest = live ?? (isLive ? undefined : unsent[0]);
  const taken = latest ? unsentOf(type, row, latest) : nothing;
  database.delete(twins);
  return taken;
}
