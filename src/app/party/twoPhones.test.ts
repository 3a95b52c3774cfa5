/** What two phones of one person do without a network, and what both have of it when they are back. */
import { createCardRepositoryService } from '@/cards/records/cardRepository';
import { OrderService } from '@/commerce/orderService';
import type { Order } from '@/commerce/orders';
import { BagDataService } from '@/commerce/storage/bagDataService';
import { createWidgetDataPersistence } from '@/commerce/storage/widgetPersistence';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { cacheStorage } from '@/core/storage/stores';
import { settled, until } from '@/core/testing/until';
import { objectsIn } from '@/core/util/objects';
import { setRealmInstance } from '@/data/database/handle';
import { deleteSyncCursors, FULL_SYNC_MODELS, syncCursorKey } from '@/data/database/syncCursors';
import type { Row } from '@/data/records/base/rows';
import { serializeForSync } from '@/data/records/base/stringified';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { createWidgetDataRepositoryService } from '@/data/repositories/widgetData';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { createMessageRepositoryService } from '@/messages/messageRepository';
import { MessageOutbox } from '@/messages/store/outbox';
import { createPlaceRepositoryService } from '@/places/placeRepository';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine, resetSyncEngine } from '@/remote/sync/models/models';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { createPersonRepositoryService } from '@/settings/person/personRepository';
import { createPersonService } from '@/settings/person/personService';
import { createUserSettingsRepositoryService } from '@/settings/user/userSettingsRepository';

const MIA = 'a'.repeat(24);
const CARD = 'c'.repeat(24);
const PLACE = 'd'.repeat(24);
const DOCUMENT = 'e'.repeat(24);
const LETTER = 'f'.repeat(24);
const MODELS = ['Person', 'Card', 'Place', 'WidgetData', 'UserSettings', 'Message'] as const;
const FIELDS = {
  Person: [],
  Card: ['formData'],
  Place: [],
  WidgetData: ['data'],
  UserSettings: ['tax'],
  Message: ['localStates'],
};

const own = (row: Row & { id: string; _model: string }) => ({ owner: MIA, row: { personId: MIA, ...row } });
const WORLD = [
  own({ id: 'account', _model: 'account' }),
  own({ id: MIA, _model: 'person', givenName: 'Mia', addressList: [{ id: 'home', type: 'home', city: 'Singapore' }] }),
  own({ id: CARD, _model: 'card', masterId: 'b'.repeat(24), displayName: 'Mia' }),
  own({ id: PLACE, _model: 'place', cardId: CARD, name: 'Corner', custom: true }),
  own({ id: DOCUMENT, _model: 'widgetdata', cardId: CARD, key: 'game', data: { level: 1, name: 'M' } }),
  own({
    id: LETTER,
    _model: 'message',
    cardId: CARD,
    templateId: 'quiz',
    subject: 'Quiz',
    localStates: { step: 1, size: 'S' },
  }),
];

/** What a shop's program says of money. */
const program = { payments: { currency: { code: 'SGD' } }, commerce: null } as unknown as CardMaster;

async function openPhone() {
  const database = await openTestDatabase();
  const person = createPersonService(createPersonRepositoryService(bus), bus, remote.service);
  const signedIn = { getPerson: () => ({ id: MIA }) };
  const [cards, widgets] = [createCardRepositoryService(bus), createWidgetDataRepositoryService(bus)];
  const bags = new BagDataService(createWidgetDataPersistence(widgets), {
    personService: signedIn,
    cardRepository: cards,
    cardMasterRepository: { findById: async () => program },
  });
  const messages = createMessageRepositoryService(bus);
  return {
    database,
    messages,
    outbox: new MessageOutbox(messages, remote.service),
    cursors: new Map<string, number>(),
    person,
    cards,
    places: createPlaceRepositoryService(bus),
    widgets,
    orders: new OrderService({
      eventEmitter: bus,
      personService: signedIn,
      remoteService: remote.service,
      widgetDataRepository: widgets,
    }),
    put: (id: string, quantity = 1) =>
      bags.changeOrCreate(CARD, 'default', (bag) => bag.addItem({ id, title: id, unitPrice: 2, quantity })),
    count: (id: string, quantity: number) =>
      bags.change(CARD, 'default', (bag) => bag.updateItemQuantity(id, quantity)),
    empty: () => bags.change(CARD, 'default', (bag) => bag.empty()),
    bag: async () => {
      const { items = [], totalPrice } = (await bags.find(CARD, 'default')) ?? {};
      return { items: Object.fromEntries(items.map(({ id, quantity }) => [id, quantity])), totalPrice };
    },
    settings: createUserSettingsRepositoryService(bus),
  };
}
type Phone = Awaited<ReturnType<typeof openPhone>>;
type Work = (phone: Phone) => Promise<unknown>;

let remote: TestRemote;

/** One process has both: the phone in hand has the database and the cursors. */
async function use(phone: Phone, work: Work): Promise<void> {
  resetSyncEngine();
  deleteSyncCursors();
  setRealmInstance(phone.database);
  for (const [key, value] of phone.cursors) cacheStorage.set(key, value);
  await work(phone);
  await settled();
  phone.cursors = new Map(
    FULL_SYNC_MODELS.map(syncCursorKey).map((key) => [key, cacheStorage.getNumber(key) ?? 0] as const),
  );
}

async function synchronise({ outbox }: Phone): Promise<void> {
  await outbox.deliverAll();
  for (const model of MODELS) expect(await getSyncEngine().sync(model)).toMatchObject({ success: true });
}

/** Both have what was done `before`. */
async function openPhones(before: Work = synchronise) {
  const phones = [await openPhone(), await openPhone()] as const;
  for (const phone of phones) await use(phone, synchronise);
  await use(phones[0], before);
  for (const phone of phones) await use(phone, synchronise);
  return phones;
}

/** Each does its work without a network, and then both synchronise. */
async function apart(phones: readonly [Phone, Phone], ...works: readonly [Work, Work]): Promise<void> {
  standIns.goOffline();
  for (const [index, phone] of phones.entries()) await use(phone, works[index] ?? synchronise);
  standIns.goOnline();
  for (const phone of [...phones, ...phones]) await use(phone, synchronise);
}

const live = (database: Database, model: keyof typeof FIELDS): Row[] =>
  database
    .objects(model)
    .filtered('deletedAt == null')
    .map((record) => serializeForSync(record, FIELDS[model]));

beforeEach(async () => {
  remote = await startTestRemote({ world: WORLD });
  await remote.signIn(MIA);
  await NetworkMonitor.initialize();
});
afterEach(() => {
  NetworkMonitor.cleanup();
  resetSyncEngine();
});

const addressed = (...addresses: Row[]) => ({ Person: [{ addressList: addresses }] });
const home = { id: 'home', city: 'Singapore' };
const game = { personId: MIA, cardId: CARD, key: 'game' };
const shop = { ...game, key: 'shop' };

it.each<{
  what: string;
  one: Work;
  other: Work;
  both: Partial<Record<keyof typeof FIELDS, readonly Row[]>>;
  before?: Work;
}>([
  {
    what: 'an address added on each',
    one: ({ person }) => person.addAddress({ id: 'office', city: 'Johor' }),
    other: ({ person }) => person.addAddress({ id: 'parents', city: 'Ipoh' }),
    both: addressed(home, { id: 'office', city: 'Johor' }, { id: 'parents', city: 'Ipoh' }),
  },
  {
    what: 'an address changed on one, and another added on the other',
    one: ({ person }) => person.replaceAddress({ id: 'home', city: 'Batam' }),
    other: ({ person }) => person.addAddress({ id: 'parents', city: 'Ipoh' }),
    both: addressed({ id: 'home', city: 'Batam' }, { id: 'parents', city: 'Ipoh' }),
  },
  {
    what: 'an address removed on one, and another added on the other',
    one: ({ person }) => person.updatePerson(MIA, { addressList: [] }),
    other: ({ person }) => person.addAddress({ id: 'parents', city: 'Ipoh' }),
    both: addressed({ id: 'parents', city: 'Ipoh' }),
  },
  {
    what: 'the name changed on one, and the gender on the other',
    one: ({ person }) => person.updatePerson(MIA, { givenName: 'Mia Lou' }),
    other: ({ person }) => person.updatePerson(MIA, { gender: 'F' }),
    both: { Person: [{ givenName: 'Mia Lou', gender: 'F' }] },
  },
  {
    what: 'other fields of a page’s document',
    one: ({ widgets }) => widgets.addFields({ ...game, data: { level: 2 } }),
    other: ({ widgets }) => widgets.addFields({ ...game, data: { name: 'Mia' } }),
    both: { WidgetData: [{ data: { level: 2, name: 'Mia' } }] },
  },
  {
    what: 'a page’s document begun on each',
    one: ({ widgets }) => widgets.addFields({ ...shop, data: { size: 'M' } }),
    other: ({ widgets }) => widgets.addFields({ ...shop, data: { colour: 'red' } }),
    both: { WidgetData: [{ key: 'game' }, { key: 'shop', data: { size: 'M', colour: 'red' } }] },
  },
  {
    what: 'a page’s document deleted and begun anew on one, and untouched on the other',
    one: async ({ widgets }) => {
      await widgets.delete(DOCUMENT);
      await widgets.addFields({ ...game, data: { level: 0 } });
    },
    other: async () => undefined,
    both: { WidgetData: [{ data: { level: 0 } }] },
  },
  {
    what: 'a page’s document deleted and begun anew on one, and added to on the other',
    one: async ({ widgets }) => {
      await widgets.delete(DOCUMENT);
      await widgets.addFields({ ...game, data: { level: 0 } });
    },
    other: ({ widgets }) => widgets.addFields({ ...game, data: { colour: 'red' } }),
    both: { WidgetData: [{ data: { level: 0, colour: 'red' } }] },
  },
  {
    what: 'an order of each',
    one: ({ orders }) => orders.keepOrder(CARD, { id: 'lunch' } as Order),
    other: ({ orders }) => orders.keepOrder(CARD, { id: 'dinner' } as Order),
    both: { WidgetData: [{ key: 'game' }, { key: 'order', data: { orders: [{ id: 'lunch' }, { id: 'dinner' }] } }] },
  },
  {
    what: 'other answers on the page of a message',
    one: ({ messages }) => messages.saveStates(LETTER, ({ size: _size, ...states }) => ({ ...states, step: 2 })),
    other: ({ messages }) => messages.saveStates(LETTER, (states) => ({ ...states, colour: 'red' })),
    both: { Message: [{ localStates: { step: 2, colour: 'red' } }] },
  },
  {
    what: 'what each puts into the bag of a message',
    one: ({ messages }) => messages.saveStates(LETTER, () => ({ bag: { name: 'kit', items: [{ id: 'pen' }] } })),
    other: ({ messages }) => messages.saveStates(LETTER, () => ({ bag: { name: 'kit', items: [{ id: 'ink' }] } })),
    both: { Message: [{ localStates: { bag: { name: 'kit', items: [{ id: 'pen' }, { id: 'ink' }] } } }] },
  },
  {
    what: 'a card named on one, and answered on the other',
    one: ({ cards }) => cards.update(CARD, { displayName: 'Mine' }),
    other: ({ cards }) => cards.update(CARD, { formData: { size: 'M' } }),
    both: { Card: [{ displayName: 'Mine', formData: { size: 'M' } }] },
  },
  {
    what: 'a card deleted on one, and named on the other',
    one: ({ cards }) => cards.delete(CARD),
    other: ({ cards }) => cards.update(CARD, { displayName: 'Mine' }),
    both: { Card: [] },
  },
  {
    what: 'a place added on each',
    one: ({ places }) => places.create({ id: '1'.repeat(24), cardId: CARD, name: 'One', custom: true, personId: MIA }),
    other: ({ places }) =>
      places.create({ id: '2'.repeat(24), cardId: CARD, name: 'Two', custom: true, personId: MIA }),
    both: { Place: [{ name: 'Corner' }, { name: 'One' }, { name: 'Two' }] },
  },
  {
    what: 'a place deleted on one, and named on the other',
    one: ({ places }) => places.delete(PLACE),
    other: ({ places }) => places.update(PLACE, { name: 'Mine' }),
    both: { Place: [] },
  },
  {
    what: 'the first settings on each',
    one: ({ settings }) => settings.updateDiscoverRegions(['SG']),
    other: ({ settings }) => settings.setTaxPreference('T1'),
    both: { UserSettings: [{ discover: { regions: [{ country: 'SG' }] }, tax: { id: 'T1' } }] },
  },
  {
    what: 'a country added on each, and one that was taken out',
    before: ({ settings }) => settings.updateDiscoverRegions(['SG', 'MY']),
    one: ({ settings }) => settings.updateDiscoverRegions(['SG', 'JP']),
    other: ({ settings }) => settings.updateDiscoverRegions(['SG', 'MY', 'TH']),
    both: { UserSettings: [{ discover: { regions: [{ country: 'SG' }, { country: 'JP' }, { country: 'TH' }] } }] },
  },
])('keeps $what', async ({ before, one, other, both }) => {
  const phones = await openPhones(before);
  await apart(phones, one, other);
  const byName = (one: Row, two: Row) => String(one.name ?? one.key).localeCompare(String(two.name ?? two.key));
  for (const [model, rows] of Object.entries(both)) {
    for (const { database } of phones) {
      const found = live(database, model as keyof typeof FIELDS).sort(byName);
      expect(found).toMatchObject(rows);
      for (const field of ['data', 'localStates'])
        expect(found.map((row, index) => rows[index]?.[field] && row[field])).toEqual(rows.map((row) => row[field]));
    }
  }
});

it.each<{
  what: string;
  before?: Work;
  one: Work;
  other: Work;
  items: Readonly<Record<string, number>>;
}>([
  {
    what: 'what both put into the first bag',
    one: ({ put }) => put('tea'),
    other: ({ put }) => put('jam'),
    items: { tea: 1, jam: 1 },
  },
  {
    what: 'what both add to a bag',
    before: ({ put }) => put('rice'),
    one: ({ put }) => put('tea'),
    other: ({ put }) => put('jam', 2),
    items: { rice: 1, tea: 1, jam: 2 },
  },
  {
    what: 'a thing out that one has taken out',
    before: ({ put }) => put('rice'),
    one: ({ count }) => count('rice', 0),
    other: ({ put }) => put('jam'),
    items: { jam: 1 },
  },
  {
    what: 'the later of two quantities',
    before: ({ put }) => put('rice'),
    one: ({ count }) => count('rice', 3),
    other: ({ count }) => count('rice', 2),
    items: { rice: 2 },
  },
  {
    what: 'what was ordered on one out of the bag to which the other has added',
    before: ({ put }) => put('rice'),
    one: ({ empty }) => empty(),
    other: ({ put }) => put('jam'),
    items: { jam: 1 },
  },
])('keeps $what', async ({ before, one, other, items }) => {
  const phones = await openPhones(before);
  await apart(phones, one, other);
  const totalPrice = 2 * Object.values(items).reduce((sum, quantity) => sum + quantity, 0);
  for (const phone of phones) await use(phone, async () => expect(await phone.bag()).toEqual({ items, totalPrice }));
});

it('leaves the server with the last of two addresses, also when the first call takes longer', async () => {
  const phone = await openPhone();
  await use(phone, synchronise);
  const [held, { received }] = [new AbortController(), remote.backend];
  const fault = { kind: 'delay', ms: 10_000, over: held.signal } as const;
  remote.backend.faults.add({ call: 'Persons.update', times: 1, fault });
  await use(phone, async ({ person }) => {
    for (const city of ['Johor', 'Ipoh']) await person.replaceAddress({ id: 'home', city });
    await until(() => received('Persons.update').length > 0);
    await settled();
    held.abort();
    await until(() => received('Persons.update').length === 2);
  });
  for (const _again of [1, 2]) await use(phone, synchronise);
  expect(remote.backend.records.find('person', MIA)?.row.addressList).toMatchObject([{ id: 'home', city: 'Ipoh' }]);
});

it('adds an address to those that another phone has added since this one heard of the server', async () => {
  const addresses = () => objectsIn(remote.backend.records.find('person', MIA)?.row.addressList).map(({ id }) => id);
  const phones = [await openPhone(), await openPhone()];
  for (const phone of phones) await use(phone, synchronise);
  for (const [index, phone] of phones.entries()) {
    await use(phone, async () => {
      await phone.person.addAddress({ id: `new ${index}`, city: 'Ipoh' });
      await until(() => addresses().includes(`new ${index}`));
    });
  }
  expect(addresses()).toEqual(['home', 'new 0', 'new 1']);
});

it('leaves the server with the last of two addresses, also when a synchronisation brings the first one late', async () => {
  const phone = await openPhone();
  await use(phone, synchronise);
  const [held, { received }] = [new AbortController(), remote.backend];
  const heardOf = (call: string) => received(call).length;
  await use(phone, async ({ person }) => {
    standIns.goOffline();
    await person.replaceAddress({ id: 'home', city: 'Johor' });
    await settled();
    standIns.goOnline();
    const [synchronised, told] = [heardOf('Sync.sync.person'), heardOf('Persons.update')];
    const fault = { kind: 'delay', ms: 10_000, over: held.signal } as const;
    remote.backend.faults.add({ call: 'Sync.sync.person', times: 1, fault });
    const older = getSyncEngine().sync('Person');
    await until(() => heardOf('Sync.sync.person') > synchronised);
    await person.replaceAddress({ id: 'home', city: 'Ipoh' });
    await until(() => heardOf('Persons.update') > told && person.getPerson()?._delta.length === 0);
    held.abort();
    await older;
  });
  await use(phone, synchronise);
  expect(remote.backend.records.find('person', MIA)?.row.addressList).toMatchObject([{ id: 'home', city: 'Ipoh' }]);
});

it('still sends an address whose call has failed when that of another one has arrived', async () => {
  const phone = await openPhone();
  await use(phone, synchronise);
  await use(phone, async ({ person }) => {
    standIns.goOffline();
    await person.replaceAddress({ id: 'home', city: 'Johor' });
    await settled();
    standIns.goOnline();
    const told = remote.backend.received('Persons.update').length;
    await person.addAddress({ id: 'office', city: 'Ipoh' });
    await until(() => remote.backend.received('Persons.update').length > told);
    await until(() => !person.getPerson()?._delta.includes('addressList.office'));
  });
  await use(phone, synchronise);
  const stored = remote.backend.records.find('person', MIA)?.row.addressList;
  expect(stored).toMatchObject([
    { id: 'home', city: 'Johor' },
    { id: 'office', city: 'Ipoh' },
  ]);
});
