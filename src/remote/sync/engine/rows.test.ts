import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Row } from '@/data/records/base/rows';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { WidgetDataModel } from '@/data/records/cards/widgetData';
import type { Offer } from '@/data/records/offers/offer';
import { UserSettingsModel } from '@/data/records/person/userSettings';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { secureStore } from '@/platform/secureStore';
import { RowWriter } from './rows';

let database: Database;
let writer: RowWriter;
let requests: unknown[];
let stop: () => void;

beforeEach(async () => {
  database = await openTestDatabase();
  writer = new RowWriter(database, () => false);
  requests = [];
  stop = globalEventEmitter.on(Events.DEFERRED_OPERATION_REQUEST, (request) => requests.push(request));
});
afterEach(() => {
  stop();
  jest.restoreAllMocks();
});

const offer = (id: string, fields: Row = {}): Row => ({ id, masterId: 'm', personId: 'p', title: id, ...fields });

it('writes rows of any model, the one that names none as the model that was asked for', async () => {
  const at = '2025-01-01T00:00:00.000Z';
  const rows = [
    offer('o1'),
    { id: 'm1', _model: 'cardmaster', name: 'Cups' },
    { id: 's1', _model: 'sharing', sourceType: 'card', sourceId: 'c', mode: 'invite', createdAt: at, modifiedAt: at },
  ];
  expect(await writer.bulkUpdate('Offer', rows)).toMatchObject({ rows, createdCount: 3 });
  expect(await writer.bulkUpdate('Offer', [offer('o1', { title: 'new' })])).toMatchObject({ createdCount: 0 });
  expect(database.objectForPrimaryKey('Offer', 'o1')).toMatchObject({ title: 'new' });
  expect(database.objectForPrimaryKey('CardMaster', 'm1')).toMatchObject({ name: 'Cups' });
  const sharing = () => database.objectForPrimaryKey<{ modifiedAt: Date }>('Sharing', 's1');
  expect(sharing()?.modifiedAt.getTime()).toBeGreaterThan(Date.parse(at));
  await writer.bulkUpdate('Offer', rows);
  expect(sharing()).toMatchObject({ modifiedAt: new Date(at) });
});

it('leaves out a row that its model refuses, and asks for it once more', async () => {
  const rows = Array.from({ length: 30 }, (_, index) => offer(`o${index}`, index === 12 ? { title: 7 } : {}));
  expect(await writer.bulkUpdate('Offer', rows)).toEqual({ rows, createdCount: 29 });
  await writer.bulkUpdate('Offer', rows);
  expect(database.objects('Offer')).toHaveLength(29);
  expect(requests).toEqual([
    {
      operation: 'sync_refetch_item',
      data: { modelName: 'Offer', itemId: 'o12', reason: expect.stringContaining('title') },
      options: { priority: 'low', maxRetries: 3, initialDelay: 30_000 },
      error: expect.any(String),
    },
  ]);
});

it('makes no record of a row without an id: it would be another one each time', async () => {
  const { id: _left, ...nameless } = offer('o1');
  const rows = [nameless, { ...nameless, id: null }, { ...nameless, id: '' }, offer('o2')];
  expect(await writer.bulkUpdate('Offer', rows)).toEqual({ rows: [offer('o2')], createdCount: 1 });
  expect(database.objects('Offer')).toHaveLength(1);
  expect(requests).toEqual([]);
});

it('asks once more for a record whose secret could not be stored', async () => {
  jest.spyOn(secureStore, 'set').mockRejectedValueOnce(new Error('locked'));
  const { appError } = await writer.bulkUpdate('CardMaster', [{ id: 'm1', credentials: { shop: { key: 'hidden' } } }]);
  expect(appError).toBeUndefined();
  expect(database.objectForPrimaryKey('CardMaster', 'm1')).not.toBeNull();
  expect(requests).toMatchObject([{ data: { modelName: 'CardMaster', itemId: 'm1' } }]);
});

it('fails as a whole when the storage takes nothing', async () => {
  jest.spyOn(database, 'write').mockImplementation(() => {
    throw new Error('database or disk is full');
  });
  const { appError } = await writer.bulkUpdate('Offer', [offer('o1')]);
  expect(appError?.details).toMatchObject({ errorMessage: 'database or disk is full' });
  expect(requests).toEqual([]);
});

it('keeps one linked record where the server sends it without an id', async () => {
  const row = offer('o1', { discount: { name: 'Half', qualifiers: { a: 1 } } });
  const master = {
    id: 'm1',
    _model: 'cardmaster',
    widgets: [
      { kind: 'bag', key: 'bag' },
      { id: 'w', kind: 'web', key: 'w' },
    ],
  };
  for (let run = 0; run < 3; run++) await writer.bulkUpdate('Offer', [row, master]);
  expect(database.objectForPrimaryKey<Offer>('Offer', 'o1')?.discount).toMatchObject({ name: 'Half' });
  expect(database.objects('OfferDiscount')).toHaveLength(1);
  expect(database.objectForPrimaryKey<CardMaster>('CardMaster', 'm1')?.widgets).toHaveLength(2);
  expect(database.objects('Widget')).toHaveLength(2);
});

it('clears what a widget of a card master has lost', async () => {
  const master = (widget: Row) => ({ id: 'm1', widgets: [{ id: 'w', kind: 'web', key: 'w', ...widget }] });
  await writer.bulkUpdate('CardMaster', [master({ label: 'Menu', icon: { name: 'cup' }, order: 3 })]);
  await writer.bulkUpdate('CardMaster', [master({})]);
  expect(database.objectForPrimaryKey('Widget', 'w')).toMatchObject({ label: null, _icon: null, order: 3 });
});

describe("a server's record for what the device has a record of its own for", () => {
  const bag = { personId: 'p', cardId: 'c', key: 'bag' };
  const own = (fields: Row): void => {
    database.write(() => WidgetDataModel.create(database, { ...bag, ...fields }));
  };
  const documents = () =>
    database
      .objects('WidgetData')
      .sorted('id')
      .map((record) => record.toJSON());
  const server = (fields: Row = {}) => ({ id: 'server', ...bag, data: { items: 0 }, ...fields });
  const deletedAt = new Date(0);

  it.each<{ why: string; before: Row[]; row?: Row; after: Row[] }>([
    {
      why: 'takes its place',
      before: [{ id: 'own', data: { items: 1 }, _delta: [] }],
      after: [{ id: 'server', _data: '{"items":0}', _delta: [] }],
    },
    {
      why: 'takes over what is not uploaded yet',
      before: [{ id: 'own', data: { items: 1 }, value: 'v', _delta: ['data'] }],
      after: [{ id: 'server', _data: '{"items":1}', value: '', _delta: ['data'] }],
    },
    {
      why: 'takes over its deletion',
      before: [{ id: 'own', deletedAt, _delta: ['__deleted__'] }],
      after: [{ id: 'server', deletedAt, _delta: ['__deleted__'] }],
    },
    {
      why: 'takes over the deletion of what had been begun anew',
      before: [
        { id: 'server', deletedAt, _delta: [] },
        { id: 'own', deletedAt, _delta: ['__deleted__'] },
      ],
      after: [{ id: 'server', deletedAt, _delta: ['__deleted__'] }],
    },
    {
      why: 'lives on when the person has begun anew',
      before: [
        { id: 'server', deletedAt, _delta: ['__deleted__'] },
        { id: 'own', data: { items: 1 }, _delta: ['data'] },
      ],
      after: [{ id: 'server', deletedAt: null, _data: '{"items":1}', _delta: ['data'] }],
    },
    {
      why: 'leaves it alone when the server has deleted its own, which is not known here',
      before: [{ id: 'own', data: { items: 1 }, _delta: [] }],
      row: { deletedAt },
      after: [{ id: 'own', deletedAt: null, _data: '{"items":1}' }],
    },
    {
      why: 'leaves it alone when the server has deleted its own, which is known here',
      before: [
        { id: 'own', data: { items: 1 }, _delta: [] },
        { id: 'server', _delta: [] },
      ],
      row: { deletedAt },
      after: [
        { id: 'own', deletedAt: null, _data: '{"items":1}' },
        { id: 'server', deletedAt },
      ],
    },
    {
      why: 'takes over an edit of what the server has deleted and begun anew',
      before: [{ id: 'own', data: { items: 1 }, deletedAt, _delta: ['data'] }],
      after: [{ id: 'server', deletedAt: null, _data: '{"items":1}', _delta: ['data'] }],
    },
  ])('$why', async ({ before, row, after }) => {
    own({ id: 'other', key: 'web', _delta: [] });
    for (const fields of before) own(fields);
    await writer.bulkUpdate('WidgetData', [server(row)]);
    expect(documents().filter(({ id }) => id !== 'other')).toMatchObject(after);
    expect(documents()).toHaveLength(after.length + 1);
  });

  it("also holds for the person's preferences", async () => {
    database.write(() =>
      UserSettingsModel.create(database, { id: 'own', bioAuth: false, scan: true, _delta: ['scan'] }),
    );
    await writer.bulkUpdate('UserSettings', [{ id: 'server', bioAuth: true, scan: false }]);
    expect(database.objects('UserSettings').map((record) => record.toJSON())).toMatchObject([
      { id: 'server', bioAuth: true, scan: true, _delta: ['scan'] },
    ]);
  });
});
