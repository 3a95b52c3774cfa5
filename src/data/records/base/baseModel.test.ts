import { ErrorHandler } from '@/core/errors/errorHandler';
import { CardModel } from '@/data/records/cards/card';
import { WidgetDataModel } from '@/data/records/cards/widgetData';
import { AppEventModel } from '@/data/records/device/appEvent';
import { SettingsModel } from '@/data/records/device/settings';
import { MessageModel } from '@/data/records/message';
import { OfferModel } from '@/data/records/offers/offer';
import { PersonModel } from '@/data/records/person/person';
import { PersonContextModel } from '@/data/records/person/personInsights';
import { PlaceModel } from '@/data/records/places/place';
import { RewardModel } from '@/data/records/rewards/reward';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { withoutLocalChanges } from './rows';

const LONG_AGO = new Date('2020-01-01T00:00:00Z');
const WIDGET = { personId: 'p1', cardId: 'c1', key: 'bag' };

let database: Database;
beforeEach(async () => {
  database = await openTestDatabase();
});

describe('create', () => {
  it('lists what the device gave for upload, and nothing of what the server sent', () => {
    const [own, synced] = database.write(() => [
      PersonModel.create(database, { givenName: 'Ada', gender: null }),
      PersonModel.create(database, { givenName: 'Bob', _delta: [] }),
    ]);
    expect(own).toMatchObject({ id: expect.stringMatching(/^[0-9a-f]{24}$/), _delta: ['givenName', 'gender'] });
    expect(synced._delta).toEqual([]);
  });

  it('replaces the given fields of a known record and keeps the others, its age included', () => {
    database.write(() =>
      PersonModel.create(database, { id: 'p1', givenName: 'Ada', alias: 'A', createdAt: LONG_AGO, _delta: [] }),
    );
    const person = database.write(() => PersonModel.create(database, { id: 'p1', alias: 'Countess', createdAt: null }));
    expect(person).toMatchObject({ givenName: 'Ada', alias: 'Countess', createdAt: LONG_AGO });
    expect(database.objects('Person')).toHaveLength(1);
  });

  it.each([
    { why: 'an edit', before: ['alias'], row: {}, after: ['alias', 'givenName'] },
    { why: 'a deletion', before: ['__deleted__'], row: {}, after: ['__deleted__', 'givenName'] },
    { why: 'no deletion of what is restored', before: ['__deleted__'], row: { deletedAt: null }, after: ['givenName'] },
  ])('lets a known record still upload $why', ({ before, row, after }) => {
    const person = database.write(() => {
      PersonModel.create(database, { id: 'p1', alias: 'A', _delta: before });
      return PersonModel.create(database, { id: 'p1', givenName: 'Ada', ...row });
    });
    expect(person._delta).toEqual(after);
  });

  it('judges a part of a known record together with the rest', () => {
    const context = { id: 'c1', personId: 'p1', contextType: 'brand', contextData: { a: 1 } };
    database.write(() => PersonContextModel.create(database, context));
    const changed = database.write(() => PersonContextModel.create(database, { id: 'c1', priority: 3 }));
    expect(changed).toMatchObject({ priority: 3, contextData: { a: 1 } });
  });

  it('leaves no record behind that only the former row linked', () => {
    const offer = { id: 'o1', masterId: 'm1', personId: 'p1' };
    for (const value of [1, 2]) {
      database.write(() => OfferModel.create(database, { ...offer, discount: { value } }));
    }
    expect(database.objects('OfferDiscount').map((discount) => discount.value)).toEqual([2]);
  });

  it('stores nothing of a row that its model refuses', () => {
    expect(() => database.write(() => CardModel.create(database, { personId: '', masterId: 'm1' }))).toThrow(
      'Card validation failed: personId: Person ID is required - card must belong to a real person',
    );
    expect(database.objects('Card')).toHaveLength(0);
  });

  it('reports a failed write, but not that of an application event, which would fail again', () => {
    const reported = () => ErrorHandler.getErrorStatistics().errorsByCategory.database;
    const before = reported();
    expect(() => database.write(() => AppEventModel.create(database, { object: 'card' }))).toThrow('AppEvent');
    expect(reported()).toBe(before);
    expect(() => database.write(() => SettingsModel.create(database, { kind: 7 }))).toThrow('Settings');
    expect(reported()).toBe(before + 1);
  });

  it('brings a server row into its stored form at every depth', () => {
    const [message, card] = database.write(() => [
      MessageModel.create(database, {
        templateId: 't1',
        activeTime: '2025-01-01T00:00:00Z',
        purgeTime: '',
        when: { viewed: '2025-01-02T00:00:00Z' },
        cover: { resources: ['logo.png'], param: { a: 1 } },
        body: {},
        globalize: { default: 'en', t: { de: { subject: 'Hallo' } } },
      }),
      CardModel.create(database, {
        personId: 'p1',
        masterId: 'm1',
        widgets: [{ key: 'bag', icon: { name: 'bag' }, globalize: { t: { de: { label: 'Tasche' } } } }],
        image: { front: 'front.png', transform: { scale: 2 } },
      }),
    ]);
    expect(message.toJSON()).toMatchObject({
      activeTime: new Date('2025-01-01T00:00:00Z'),
      purgeTime: null,
      when: { viewed: new Date('2025-01-02T00:00:00Z') },
      cover: { _resources: '["logo.png"]', _param: '{"a":1}' },
      body: { _resources: '[]', _param: '{}' },
      globalize: { default: 'en', t: '{"de":{"subject":"Hallo"}}' },
    });
    expect(card.toJSON()).toMatchObject({
      widgets: [{ _icon: '{"name":"bag"}', globalize: { t: '{"de":{"label":"Tasche"}}' } }],
      image: { front: 'front.png', _transform: '{"scale":2}' },
    });
  });
});

describe('update', () => {
  it('notes each changed field once, also when the value stays the same', () => {
    const person = database.write(() =>
      PersonModel.create(database, { givenName: 'Ada', modifiedAt: LONG_AGO, _delta: ['alias'] }),
    );
    const change = (changes: Record<string, unknown>) =>
      database.write(() => PersonModel.update(database, person, changes)._delta);

    expect(change({ givenName: 'Ada', phoneList: [{ fullNumber: '6591234567' }] })).toEqual([
      'alias',
      'givenName',
      'phoneList',
    ]);
    expect(change({ phoneList: [], id: 'another', _delta: ['x'] })).toEqual(['alias', 'givenName', 'phoneList']);
    expect(person.modifiedAt?.getTime()).toBeGreaterThan(LONG_AGO.getTime());
  });

  it('passes over fields that the record type does not have', () => {
    const settings = database.write(() => SettingsModel.create(database, { kind: 'App', data: { a: 1 } }));
    database.write(() => SettingsModel.update(database, settings, { data: { a: 2 }, lastSyncedAt: new Date() }));
    expect(settings.data).toEqual({ a: 2 });
  });
});

it.each([
  { how: 'created as an object', change: () => undefined },
  {
    how: 'changed as an object',
    change: (record: object) => WidgetDataModel.update(database, record as never, { data: { items: 2 } }),
  },
  {
    how: 'changed as text',
    change: (record: object) => WidgetDataModel.update(database, record as never, { _data: '{"items":2}' }),
  },
])('keeps a JSON field $how from the server until it is uploaded', ({ change }) => {
  const record = database.write(() => {
    const created = WidgetDataModel.create(database, { ...WIDGET, data: { items: 1 } });
    change(created);
    return created;
  });
  expect(record._delta).toContain('data');
  expect(record._delta).not.toContain('_data');

  const answer = WidgetDataModel.overKnown({ id: record.id, data: { items: 0 }, merge: 'deep' }, record);
  const row = withoutLocalChanges(WidgetDataModel.toStored(answer), record._delta);
  expect({ _data: record._data, ...row }).toMatchObject({ _data: record._data, merge: 'deep' });
});

const recipient = { mobile: '6591234567' };
const share = { sourceType: 'reward', sourceId: 'r1', mode: 'invite', recipient, createdAt: LONG_AGO };

it('keeps the linked records that a change names beside new ones', () => {
  const create = (sharings: readonly object[]) =>
    database.write(() => RewardModel.create(database, { id: 'r1', masterId: 'm1', personId: 'p1', sharings }));
  const [kept] = create([share, share]).sharings;
  const { sharings } = create([kept ?? {}, share]);
  expect(sharings).toHaveLength(2);
  expect(sharings[0]).toBe(kept);
  expect(database.objects('Sharing')).toHaveLength(2);
});

it('deletes a record with all the records that it holds', () => {
  const reward = database.write(() =>
    RewardModel.create(database, {
      masterId: 'm1',
      personId: 'p1',
      levels: [{ name: 'one' }],
      sharings: [share, share, share],
    }),
  );
  expect(database.objects('Sharing')).toHaveLength(3);

  database.write(() => RewardModel.delete(database, reward));
  expect(database.objects('Sharing')).toHaveLength(0);
  expect(database.objects('Reward')).toHaveLength(0);
});

it.each([
  { coordinates: [103.85, 1.29], lng: 103.85, lat: 1.29 },
  { coordinates: ['103.85', '1.29'], lng: 103.85, lat: 1.29 },
  { coordinates: [103.85], lng: null, lat: null },
  { coordinates: ['east', ''], lng: null, lat: null },
])('stores a place with the position $coordinates', ({ coordinates, lng, lat }) => {
  const place = database.write(() => PlaceModel.create(database, { name: 'Harbour', geo: { coordinates } }));
  expect(place.toJSON()).toMatchObject({ name: 'Harbour', lng, lat });
});

it('drops what is nothing among the hours of a place', () => {
  const nine = { open: { day: 1, time: '0900' } };
  const openingHours = { periods: [null, nine], specific: [null, { date: {}, periods: [nine, null] }] };
  const place = database.write(() => PlaceModel.create(database, { name: 'Harbour', openingHours }));
  expect(place.openingHours).toEqual({ periods: [nine], specific: [{ date: {}, periods: [nine] }] });
});

it('drops what is nothing among the parts of a list, at every depth', () => {
  const levels = [null, { name: 'one', stamps: [null, { stamped: true }] }];
  const row = { masterId: 'm1', personId: 'p1', levels };
  const reward = database.write(() => RewardModel.create(database, row));
  expect(reward.levels.map(({ stamps }) => stamps.length)).toEqual([1]);
});

it("leaves the caller's data as it is", () => {
  const sharing = Object.freeze({ ...share, recipient: Object.freeze({ personId: 'p2' }) });
  const row = Object.freeze({ masterId: 'm1', personId: 'p1', sharings: Object.freeze([sharing]) });
  const reward = database.write(() => RewardModel.create(database, row));
  expect(reward.sharings[0]?.recipient).toMatchObject({ personId: 'p2', mobile: '' });
});
