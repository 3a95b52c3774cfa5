import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import type { Row } from '../../../../tools/backend/records';
import type { World } from '../../../../tools/backend/world/world';
import { getSyncEngine, resetSyncEngine } from './models';
import { getPlaceSyncCoordinator, type PlaceSyncSummary } from './places';

const MIA = 'aaaaaaaaaaaaaaaaaaaaaaaa';
const everybodys = (row: Row) => ({ owner: null, row });
const WORLD: World = [
  { owner: MIA, row: { id: 'account', _model: 'account', personId: MIA } },
  { owner: MIA, row: { id: 'card', _model: 'card', personId: MIA, masterId: 'cups' } },
  everybodys({ id: 'cups', _model: 'cardmaster', placeListIds: ['list'] }),
  everybodys({ id: 'list', _model: 'placelist', masterIds: ['cups'], ids: ['shop-0', 'shop-1'] }),
  ...Array.from({ length: 120 }, (_, index) =>
    everybodys({ id: `shop-${index}`, _model: 'place', name: `Shop ${index}` }),
  ),
];

let remote: TestRemote;
let told: string[];
let stop: Array<() => void>;
const sync = (): Promise<PlaceSyncSummary> => getPlaceSyncCoordinator(getSyncEngine()).sync();
const count = (type: string) => remote.database.objects(type).length;

beforeEach(async () => {
  remote = await startTestRemote({ world: WORLD });
  await remote.signIn(MIA);
  await Promise.all(['Card', 'CardMaster'].map((model) => getSyncEngine().sync(model)));
  told = [];
  stop = [Events.PLACELIST_UPDATED, Events.PROXIMITY_DATA_CHANGED].map((name) =>
    globalEventEmitter.on(name, () => told.push(name)),
  );
});
afterEach(() => {
  for (const end of stop) end();
  resetSyncEngine();
});

it("brings the stores of the person's brands, and is quiet when nothing has changed", async () => {
  expect(await sync()).toMatchObject({ placeCount: expect.any(Number) });
  expect(count('Place')).toBe(2);
  // Once for those that came by cursor, and once for the others.
  expect(new Set(told)).toEqual(new Set([Events.PLACELIST_UPDATED, Events.PROXIMITY_DATA_CHANGED]));
  told = [];
  expect(await sync()).toEqual({ placeListCount: 0, placeCount: 0, placeUploadCount: 0 });
  expect(told).toEqual([]);
});

it('fetches in batches what a list names anew, although the stores are older than the cursor', async () => {
  await sync();
  const ids = Array.from({ length: 120 }, (_, index) => `shop-${index}`);
  remote.backend.records.put({ id: 'list', _model: 'placelist', ids }, null);
  const before = remote.backend.received('Sync.fetch.place').length;
  await sync();
  expect(count('Place')).toBe(120);
  const asked = remote.backend.received('Sync.fetch.place').slice(before);
  expect(Math.max(...asked.map(({ fields }) => [fields.objectIds].flat().length))).toBe(50);
});

it('gets a list back that only the device has deleted, and leaves a deleted store alone', async () => {
  await sync();
  const deletedAt = new Date();
  remote.database.write(() => {
    remote.database.create('PlaceList', { id: 'list', deletedAt }, 'modified');
    remote.database.create('Place', { id: 'shop-0', deletedAt }, 'modified');
  });
  remote.backend.records.put({ id: 'list', _model: 'placelist', deletedAt: null }, null);
  await sync();
  expect(remote.database.objectForPrimaryKey('PlaceList', 'list')).toMatchObject({ deletedAt: null });
  expect(remote.database.objectForPrimaryKey('Place', 'shop-0')).toMatchObject({ deletedAt });
});

it('asks once for a list that the server has deleted, however many cards want their stores', async () => {
  remote.backend.records.put({ id: 'list', _model: 'placelist', deletedAt: new Date().toISOString() }, null);
  const fillGaps = () => getPlaceSyncCoordinator(getSyncEngine()).fillGaps();
  await Promise.all([fillGaps(), fillGaps()]);
  await fillGaps();
  expect(remote.backend.received('Sync.fetch.placelist')).toHaveLength(1);
});

it.each([
  {
    why: 'another run has moved the cursor of the lists',
    interrupt: () => getSyncEngine().sync('PlaceList'),
  },
  {
    why: 'the server refused them the first time',
    interrupt: async () => {
      remote.backend.faults.add({
        call: 'Sync.fetch.place',
        fault: { kind: 'status', status: 422, code: 'request_invalid' },
      });
      await sync();
      remote.backend.faults.clear();
    },
  },
])('brings the stores of a changed list up to date, also when $why', async ({ interrupt }) => {
  const { records } = remote.backend;
  await sync();
  // Known from before, and changed while no list of the person named it.
  await getSyncEngine().fetch('Place', ['shop-7']);
  records.put({ id: 'shop-7', _model: 'place', name: 'Moved' }, null);
  await getSyncEngine().sync('Place');
  records.put({ id: 'list', _model: 'placelist', ids: ['shop-7'] }, null);
  await interrupt();
  await sync();
  expect(remote.database.objectForPrimaryKey('Place', 'shop-7')).toMatchObject({ name: 'Moved' });
});

it('tells of places that another phone of the person has added, whoever asks for them', async () => {
  await sync();
  told = [];
  remote.backend.records.put({ id: 'kiosk', _model: 'place', custom: true, cardId: 'card' }, MIA);
  await getSyncEngine().sync('Place');
  expect(told).toEqual([Events.PLACELIST_UPDATED, Events.PROXIMITY_DATA_CHANGED]);
});
