import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { personId } from '../../../tools/backend/world/people';
import {
  createSyncOrchestrator,
  getSyncEngine,
  getSyncOrchestrator,
  resetSyncEngine,
  resetSyncOrchestrator,
} from './models/models';

let remote: TestRemote;
beforeEach(async () => {
  remote = await startTestRemote();
  await remote.signIn(personId('mira'));
});
afterEach(() => {
  resetSyncOrchestrator();
  resetSyncEngine();
});

const event = (name: string) => new Promise<unknown>((resolve) => globalEventEmitter.once(name, resolve));
const calls = () => remote.backend.received().map(({ name }) => name);

it('brings the whole wallet, stores last', async () => {
  const { highPriority, mediumPriority, lowPriority } = await getSyncOrchestrator().syncAll();
  expect(Object.keys(highPriority.results)).toEqual(['Settings', 'CardMaster', 'Card', 'UserSettings']);
  expect(Object.keys(mediumPriority.results)).toHaveLength(7);
  expect(lowPriority.results).toMatchObject({ Person: { success: true }, PlaceList: { success: true } });
  const count = (type: string) => remote.database.objects(type).length;
  expect([count('Card'), count('Offer'), count('Message'), count('Person')]).toEqual([11, 16, 16, 1]);
  expect(count('Place')).toBeGreaterThan(50);
});

it('leaves out what there is no time for', async () => {
  const orchestrator = createSyncOrchestrator(getSyncEngine(), 0);
  expect(await orchestrator.syncAll()).toMatchObject({
    highPriority: { results: { Card: { success: true } } },
    mediumPriority: { skipped: true, results: {} },
    lowPriority: { skipped: true },
  });
});

it('serves requests by event, those for records together', async () => {
  getSyncOrchestrator().initialize();
  globalEventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: ['Message'] });
  await event(Events.SYNC_MODEL_COMPLETED);
  expect(calls()).toEqual(['Sync.sync.message']);

  const [one = '', other = ''] = remote.backend.records.all('message').map(({ row }) => row.id);
  const completed = event(Events.SYNC_FETCH_COMPLETED);
  globalEventEmitter.emit(Events.SYNC_FETCH_REQUESTED, { model: 'Message', ids: [one] });
  globalEventEmitter.emit(Events.SYNC_FETCH_REQUESTED, { model: 'Message', ids: [one, other] });
  expect(await completed).toMatchObject({ model: 'Message', ids: [one, other], success: true });
  expect(calls().slice(1)).toEqual(['Sync.fetch.message']);
});

it('tells who asked when a fetch has failed', async () => {
  getSyncOrchestrator().initialize();
  const completed = event(Events.SYNC_FETCH_COMPLETED);
  globalEventEmitter.emit(Events.SYNC_FETCH_REQUESTED, { model: 'Cup', ids: ['a'] });
  expect(await completed).toMatchObject({ model: 'Cup', success: false });
});

it('serves nobody after its end', async () => {
  const orchestrator = getSyncOrchestrator();
  orchestrator.initialize();
  resetSyncOrchestrator();
  globalEventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'Card' });
  globalEventEmitter.emit(Events.SYNC_ALL_REQUESTED);
  await orchestrator.syncLoggedOut();
  expect(calls().sort()).toEqual(['Sync.sync.cardmaster', 'Sync.sync.settings']);
});
