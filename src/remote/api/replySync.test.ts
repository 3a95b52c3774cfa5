import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getValue } from '@/core/util/objects';
import { type WidgetData, WidgetDataModel } from '@/data/records/cards/widgetData';
import { SecureStorageService } from '@/data/secure/secureStorage';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { secureStore } from '@/platform/secureStore';
import { getSyncProcessor, SyncProcessor, setStoredActionsForSync } from './replySync';

const CARD = { id: 'c1', _model: 'card', personId: 'p1', masterId: 'm1', displayName: 'Cups' };
const OFFER = { id: 'o1', _model: 'offer', personId: 'p1', masterId: 'm2', title: 'Two for one' };
const DATA = { id: 'w1', _model: 'widgetdata', personId: 'p1', cardId: 'c1', key: 'bag' };

let database: Database;
let processor: SyncProcessor;
/** What was announced, with the data that its followers read. */
let events: Array<[event: string, data: unknown]>;

beforeEach(async () => {
  database = await openTestDatabase();
  const bus = new OrvikEventEmitter();
  events = [];
  for (const event of Object.values(Events).filter((name) => name.endsWith('.created'))) {
    bus.on(event, (data) => events.push([event, data]));
  }
  processor = new SyncProcessor(database, bus);
});
afterEach(() => {
  setStoredActionsForSync(null);
  jest.restoreAllMocks();
});

const process = (sync: unknown, personId?: string, isCurrent?: () => boolean) =>
  processor.process({ data: {}, status: 200, headers: {}, sync }, personId, isCurrent);
const card = (id = 'c1') => database.objectForPrimaryKey('Card', id);

it.each<[form: string, sync: unknown]>([
  ['a list', [CARD, OFFER, DATA]],
  ['groups', { upserts: [CARD], offers: [OFFER], others: [DATA], count: 3 }],
])('stores and announces the rows of %s', async (_form, sync) => {
  await process(sync);
  expect(card()).toMatchObject({ displayName: 'Cups', _delta: [] });
  expect(events.map(([event]) => event)).toEqual(['card.created', 'offer.created', 'widget.data.created']);
  expect(events[2]?.[1]).toEqual({
    id: 'w1',
    widgetKey: 'bag',
    cardId: 'c1',
    source: 'api',
    timestamp: expect.any(String),
  });
});

it('lays a row, also an incomplete one, over the stored record', async () => {
  const createdAt = new Date(0);
  await process([{ ...CARD, createdAt, number: '7' }]);
  await process([{ id: 'c1', _model: 'card', displayName: 'New' }]);
  expect(card()).toMatchObject({ displayName: 'New', number: '7', personId: 'p1', createdAt });
});

it.each([
  { unsent: ['principalCardId', 'flow'], row: { principalCardId: 'New', flow: {} }, left: [] },
  { unsent: ['principalCardId', 'minAppVersion'], row: { principalCardId: 'New' }, left: ['minAppVersion'] },
  {
    unsent: ['principalCardId', 'displayName'],
    row: { principalCardId: 'New', displayName: 'Old' },
    left: ['displayName'],
  },
  { unsent: ['displayName'], row: { displayName: 'Mine' }, left: [] },
  { unsent: ['__deleted__'], row: { principalCardId: 'New' }, left: ['__deleted__'] },
  { unsent: ['__deleted__'], row: { deletedAt: null }, left: [] },
])(
  'answers the changes that a row carries, but none that the person has written: of $unsent, $left is left to upload',
  async ({ unsent, row, left }) => {
    await process([CARD]);
    database.write(() => Object.assign(card() ?? {}, { displayName: 'Mine', minAppVersion: '8', _delta: unsent }));
    await process([{ id: 'c1', _model: 'card', ...row }]);
    const answered = 'principalCardId' in row && { principalCardId: 'New' };
    expect(card()).toMatchObject({ ...answered, displayName: 'Mine', minAppVersion: '8', _delta: left });
  },
);

it.each([
  { written: 'as texts', times: ['2026-03-04T12:00:00.000Z', '2026-03-04T12:00:01.000Z'] },
  { written: 'as numbers', times: [1_772_625_600_000, 1_772_625_601_000] },
])('lays no older row over what was synchronised meanwhile, with times $written', async ({ times }) => {
  const [before, after] = times;
  await process([{ ...CARD, displayName: 'New' }]);
  const sync = [{ ...CARD, displayName: 'Old', modifiedAt: before }];
  const reply = { data: {}, status: 200, headers: {}, sync };
  await processor.process(reply, undefined, undefined, [[{ id: CARD.id, modifiedAt: after }]]);
  expect(card()).toMatchObject({ displayName: 'New' });
});

it('keeps edits of the profile that the answer to another one knows nothing of', async () => {
  const profile = { id: 'p1', _model: 'person', givenName: 'Mei', familyName: 'Tan', preference: { a: 1 } };
  const person = () => database.objectForPrimaryKey('Person', 'p1');
  await process([profile]);
  const edits = { givenName: 'May', familyName: 'Lim', _preference: '{"a":2}' };
  const _delta = ['givenName', 'familyName', 'preference'];
  database.write(() => Object.assign(person() ?? {}, { ...edits, _delta }));
  await process([{ ...profile, givenName: 'May', preference: { a: 2 }, gender: 'female' }]);
  expect(person()).toMatchObject({ ...edits, gender: 'female', _delta: ['familyName'] });
});

it.each([
  { what: 'the server’s word on an order, and the order that it has yet to hear of', key: 'order', kept: 'paid' },
  { what: 'what a page has written', key: 'game', kept: 'mine' },
])('keeps $what', async ({ key, kept }) => {
  const [paid, mine, other] = [{ id: 'a', state: 'paid' }, { id: 'a', state: 'mine' }, { id: 'b' }];
  await process([{ ...DATA, key, data: { orders: [] } }]);
  const record = database.objectForPrimaryKey<WidgetData>('WidgetData', DATA.id);
  database.write(() => record && WidgetDataModel.update(database, record, { data: { orders: [mine, other] } }));
  await process([{ ...DATA, key, data: { orders: [paid] } }]);
  expect(record?.data).toEqual({ orders: [{ id: 'a', state: kept }, other] });
});

it('keeps a deleted record as a mark, and removes what the server names', async () => {
  await process([CARD, { ...CARD, id: 'c2' }]);
  events = [];
  await process({
    upserts: [{ ...CARD, _deleted: true }],
    deletes: [{ _model: 'card', id: 'c2' }, { _model: 'card', id: 'c3' }, {}],
  });
  expect(card()).toMatchObject({ deletedAt: expect.any(Date) });
  expect(card('c2')).toBeNull();
  expect(events.map(([event]) => event)).toEqual(['card.created']);
});

it("refuses another person's records and drops a local copy", async () => {
  await process([CARD, { ...CARD, id: 'c2', personId: 'p2' }]);
  await process([{ ...CARD, displayName: 'Other' }], 'p2');
  expect(card()).toBeNull();
  expect(card('c2')).not.toBeNull();
});

it('goes on after a row that cannot be stored, and does not announce it', async () => {
  const { id: _left, ...nameless } = CARD;
  await process([{ ...CARD, state: 'nonsense' }, { id: 'x' }, nameless, { ...CARD, id: 'c2' }]);
  expect(database.objects('Card').map(({ id }) => id)).toEqual(['c2']);
  expect(events.map(([, data]) => getValue(data, 'cardId'))).toEqual(['c2']);
});

it('stores rows of a type that only this way brings, and announces none', async () => {
  const received = '2030-01-01T00:00:00.000Z';
  const sharing = {
    id: 's1',
    _model: 'sharing',
    sourceType: 'card',
    sourceId: 'c1',
    mode: 'invite',
    createdAt: received,
  };
  await process([{ ...sharing, recipient: { mobile: '1' }, when: { received } }]);
  expect(database.objectForPrimaryKey('Sharing', 's1')).toMatchObject({ when: { received: new Date(received) } });
  expect(events).toEqual([]);
});

it('moves credentials to the secure store, in the order of the replies', async () => {
  const secret = { key: 'hidden' };
  const app = { id: 's1', _model: 'settings', kind: 'Credentials', data: { shop: secret } };
  await Promise.all([
    process([{ ...CARD, credentials: { remote: secret } }, app]),
    process([{ ...CARD, displayName: 'Newer' }]),
  ]);
  expect(await SecureStorageService.getCardCredential('c1', 'remote')).toEqual(secret);
  expect(database.objects('Settings')).toHaveLength(0);
  expect(card()?.displayName).toBe('Newer');
});

it('stores nothing of a session that has ended, also when it ends while the secure store works', async () => {
  let isCurrent = true;
  const set = jest.spyOn(secureStore, 'set').mockImplementation(async () => {
    isCurrent = false;
  });
  const payload = [{ ...CARD, credentials: { remote: {} } }];
  await Promise.all([process(payload, 'p1', () => isCurrent), process(payload, 'p1', () => isCurrent)]);
  expect(set).toHaveBeenCalledTimes(1);
  expect(card()).toBeNull();
  expect(events).toEqual([]);
});

it('lets waiting actions run after every payload, and answers although they or the database fail', async () => {
  const processDeferredActions = jest.fn(() => Promise.reject(new Error('busy')));
  setStoredActionsForSync({ processDeferredActions });
  await process(undefined);
  expect(processDeferredActions).not.toHaveBeenCalled();
  await process([]);
  expect(processDeferredActions).toHaveBeenCalledTimes(1);
  database.close();
  const reply = { data: 1, status: 200, headers: {}, sync: [CARD] };
  expect(await processor.process(reply)).toBe(reply);
  expect(processDeferredActions).toHaveBeenCalledTimes(1);
});

it('follows the database when it is opened anew', async () => {
  expect(getSyncProcessor()).toBe(getSyncProcessor());
  database.close();
  const next = await openTestDatabase();
  expect(getSyncProcessor().database).toBe(next);
});
