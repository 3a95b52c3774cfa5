/**
 * Some things have one record only: the document of a card's widget, the person's preferences.
 * The device makes it with an id of its own, and the server answers with the id that it has for
 * the same thing. The server's record then takes the place of the device's, its twin.
 */
import type { Row } from '@/data/records/base/rows';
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
export interface TakenOver {
  /** In their stored form. */
  readonly values: Row;
  /** Their names, for the record's list of changes. */
  readonly delta: readonly string[];
}

const NOTHING_TAKEN: TakenOver = { values: {}, delta: [] };

function unsentOf(twin: Stored<Twin>): TakenOver {
  const { deletedAt, _delta } = twin;
  const isChanged = ([name]: [string, unknown]): boolean => _delta.includes(name.replace(/^_/, ''));
  const changed = Object.entries(twin.toJSON()).filter(isChanged);
  return { values: { ...Object.fromEntries(changed), deletedAt }, delta: [..._delta] };
}

/**
 * Removes the twins of a row, inside a transaction, and answers what they had left to upload.
 * `isLive` tells whether the device already has the row's own record, and not deleted.
 */
export function takeOverTwins(database: Database, type: string, row: Row, isLive: boolean): TakenOver {
  const query = TWINS[type]?.(row);
  const twins = query ? [...database.objects<Twin>(type).filtered(...query)] : [];
  if (twins.length === 0) return NOTHING_TAKEN;

  const unsent = twins.filter(({ _delta }) => _delta.length > 0);
  const live = unsent.find(({ deletedAt }) => !deletedAt);
  // The server has deleted the old record, and the person has begun anew since.
  if (live && row.deletedAt) return NOTHING_TAKEN;
  const latest = live ?? (isLive ? undefined : unsent[0]);
  const taken = latest ? unsentOf(latest) : NOTHING_TAKEN;
  database.delete(twins);
  return taken;
}
