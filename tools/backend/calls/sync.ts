/**
 * The two ways in which records travel: all that changed since a device's cursor, and
 * records asked for by id.
 */
import { generateId } from '@/core/util/ids';
import { objectsIn, type PlainObject } from '@/core/util/objects';
import { withMembersOf } from '@/data/records/base/rows';
import { type Call, type Handlers, type Peer, RowStream } from '../call';
import { partOf, type Row, type StoredRow } from '../records';
import { isDeletedUnawares } from './cards/deletion';
import { noteAnswer } from './storedActions';

const MOST_ROWS = 100;

/** Models that a device may change; the others only travel down. */
const UPLOADED = new Set(['person', 'usersettings', 'card', 'place', 'widgetdata', 'appevent']);

/** Models that nobody gets without signing in. */
const PERSONAL = new Set([...UPLOADED, 'offer', 'reward', 'message', 'action']);

const BOOKKEEPING = new Set(['_delta', '_upload', 'lastSyncedAt', 'modifiedAt']);

const modelOf = (call: Call): string => call.name.slice(call.name.lastIndexOf('.') + 1);

/** The Discover feed is made of messages, asked for apart from the person's own. */
const storedAs = (model: string): string => (model === 'discovermessage' ? 'message' : model);

/** What a person learns by using the app travels with the person, changed or not. */
const ALWAYS_TAKEN = new Set(['contexts', 'insights']);

/** Only what the device says it changed, so that a stale copy of the rest overwrites nothing. */
function changedFields(uploaded: PlainObject, isNew: boolean): PlainObject {
  const delta = Array.isArray(uploaded._delta) ? uploaded._delta.map((name) => String(name).replace(/^_/, '')) : null;
  const wanted = (name: string) =>
    isNew ||
    !delta ||
    delta.includes(name.replace(/^_/, '')) ||
    ALWAYS_TAKEN.has(name) ||
    (name === 'deletedAt' && uploaded.deletedAt);
  return Object.fromEntries(Object.entries(uploaded).filter(([name]) => !BOOKKEEPING.has(name) && wanted(name)));
}

/** Of an object whose members the device has changed one by one ("formData.email") only those. */
export function mergedMembers(fields: PlainObject, { _delta }: PlainObject, stored: PlainObject): PlainObject {
  // What is begun anew has nothing of what was deleted.
  if (stored.deletedAt) return fields;
  const names = Array.isArray(_delta) ? _delta.map(String).filter((name) => name.includes('.')) : [];
  const merged = { ...fields };
  for (const field of new Set(names.map((name) => name.slice(0, name.indexOf('.'))))) {
    const members = names.filter((name) => name.startsWith(`${field}.`)).map((name) => name.slice(field.length + 1));
    merged[field] = withMembersOf(stored[field], fields[field], members);
  }
  return merged;
}

/** The stored row that an uploaded record means: there is one person, one set of preferences, one document a widget. */
function counterpart(model: string, uploaded: PlainObject, personId: string, peer: Peer): string {
  if (model === 'person') return personId;
  const own = peer.records.all(model).filter((stored) => stored.owner === personId);
  // A deleted one may have been begun anew under another id.
  const mine = [...own.filter(({ row }) => !row.deletedAt), ...own.filter(({ row }) => row.deletedAt)];
  const known =
    model === 'usersettings'
      ? mine[0]
      : model === 'widgetdata'
        ? mine.find(({ row }) => row.cardId === uploaded.cardId && row.key === uploaded.key)
        : undefined;
  return known?.row.id ?? (typeof uploaded.id === 'string' ? uploaded.id : generateId());
}

/** What a device may not say of a card that its brand has issued: how much money is on it. */
function withoutBalance(fields: PlainObject, masterId: unknown, peer: Peer): PlainObject {
  const features = partOf(peer.records.find('cardmaster', String(masterId))?.row ?? {}, 'features');
  if (!features.managed) return fields;
  const { storedValue, ...others } = fields;
  return others;
}

/** Stores what a device has changed; answers the rows as they are now. */
function upload(model: string, uploads: readonly PlainObject[], call: Call, peer: Peer): Row[] {
  const { personId } = call.requirePerson();
  return uploads.flatMap((uploaded) => {
    if (model === 'appevent') noteAnswer(peer, personId, uploaded);
    const id = counterpart(model, uploaded, personId, peer);
    const stored = peer.records.find(model, id);
    if (stored && stored.owner !== personId) return [];
    // Every phone gets the card again, also the one that has deleted it.
    if (stored && model === 'card' && isDeletedUnawares(peer, uploaded, stored.row))
      return [peer.records.put({ id, _model: model, deletedAt: null }, personId, call.receivedAt)];
    // Under another id it was begun anew, after the old one had been deleted.
    const isAnew = stored && uploaded.id !== id && !uploaded.deletedAt;
    const given = changedFields(uploaded, !stored);
    const merged = stored ? mergedMembers(given, uploaded, stored.row) : given;
    const changed = { ...merged, ...(isAnew && { deletedAt: null }) };
    const masterId = stored?.row.masterId ?? uploaded.masterId;
    const fields = model === 'card' ? withoutBalance(changed, masterId, peer) : changed;
    return [peer.records.put({ ...fields, id, _model: model }, personId, call.receivedAt)];
  });
}

/** Stores travel with the cards of their brand, not all to everybody. */
function storesInReach(personId: string, peer: Peer): { lists: Set<unknown>; places: Set<unknown> } {
  const masters = new Set(peer.records.live('card', personId).map((card) => card.masterId));
  const lists = peer.records
    .all('placelist')
    .map((stored) => stored.row)
    .filter((list) => Array.isArray(list.masterIds) && list.masterIds.some((id) => masters.has(id)));
  return {
    lists: new Set(lists.map((list) => list.id)),
    places: new Set(lists.flatMap((list) => (Array.isArray(list.ids) ? list.ids : []))),
  };
}

/** Where the person's phone is registered. */
const countryOf = (personId: string | null, peer: Peer): unknown => {
  const [phone] = objectsIn(peer.records.find('person', personId ?? '')?.row.phoneList);
  return phone?.regionCode;
};

const isTold = ({ countries }: Row, regions: readonly unknown[]): boolean =>
  !Array.isArray(countries) || countries.some((country) => regions.includes(country));

function visibility(model: string, call: Call, peer: Peer): (stored: StoredRow) => boolean {
  const personId = call.identity?.personId ?? null;
  const own = ({ owner }: StoredRow) => owner === null || owner === personId;
  if (model === 'discovermessage') {
    const regions = call.regions.length > 0 ? call.regions : [countryOf(personId, peer)];
    return (stored) => own(stored) && stored.row.kind === 'discover' && isTold(stored.row, regions);
  }
  if (model === 'message') return (stored) => own(stored) && stored.row.kind !== 'discover';
  if ((model === 'place' || model === 'placelist') && personId) {
    const { lists, places } = storesInReach(personId, peer);
    const inReach = model === 'place' ? places : lists;
    return ({ row, owner }) => (owner === null ? inReach.has(row.id) : owner === personId);
  }
  return own;
}

function sync(call: Call, peer: Peer): unknown {
  const model = modelOf(call);
  if (PERSONAL.has(model)) call.requirePerson();
  if (UPLOADED.has(model)) upload(model, call.records('objectsUp'), call, peer);
  const after = Number(call.fields.syncUntil) || 0;
  if (model === 'appevent') return { objects: [], syncUntil: call.receivedAt, partial: false };
  const { rows, ...trailer } = peer.records.changes({
    model: storedAs(model),
    after,
    limit: Math.min(Number(call.fields.limit) || MOST_ROWS, MOST_ROWS),
    askedAt: call.receivedAt,
    sees: visibility(model, call, peer),
  });
  return rows.length ? new RowStream(rows, trailer) : { objects: rows, ...trailer };
}

function fetch(call: Call, peer: Peer): unknown {
  const model = storedAs(modelOf(call));
  const after = Number(call.record('options').syncUntil) || 0;
  const ids = Array.isArray(call.fields.objectIds) ? call.fields.objectIds.map(String) : [];
  const objects: Row[] = [];
  const notFound: string[] = [];
  for (const id of ids) {
    const stored = peer.records.find(model, id);
    if (!stored || (stored.owner !== null && stored.owner !== call.identity?.personId)) notFound.push(id);
    else if (stored.changedAt > after) objects.push(stored.row);
  }
  return { objects, notFound };
}

export const syncCalls: Handlers = {
  'Sync.sync': sync,
  'Sync.fetch': fetch,
  /** Documents of widgets that cannot wait for the next synchronisation; they come as a bare list. */
  'Widget.upsert': (call, peer) => ({ sync: upload('widgetdata', call.records('body'), call, peer) }),
};
