import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine, resetSyncEngine } from '@/remote/sync/models/models';
import { getPlaceSyncCoordinator } from '@/remote/sync/models/places';
import { startTestRemote } from '@/remote/testing/testRemote';
import { fetchMissingStores } from './useMissingStores';

const MIA = 'aaaaaaaaaaaaaaaaaaaaaaaa';
const MINUTE = 60_000;

afterEach(() => {
  clearPartyServices();
  resetSyncEngine();
  NetworkMonitor.cleanup();
});

it('asks for the stores of a card once a minute, as long as there are none', async () => {
  const world = [
    { owner: MIA, row: { id: 'account', _model: 'account', personId: MIA } },
    { owner: MIA, row: { id: 'card', _model: 'card', personId: MIA, masterId: 'cups' } },
    { owner: null, row: { id: 'cups', _model: 'cardmaster', placeListIds: ['list'] } },
  ];
  const { backend, signIn } = await startTestRemote({ world });
  await signIn(MIA);
  await Promise.all(['Card', 'CardMaster'].map((model) => getSyncEngine().sync(model)));
  await NetworkMonitor.initialize();
  let stores: object[] = [];
  const fetchMissingPlaceLists = () => getPlaceSyncCoordinator(getSyncEngine()).fillGaps();
  const services = { placeListService: { getPlacesForCard: async () => stores, fetchMissingPlaceLists } };
  setPartyServices(services as unknown as PartyServices);
  const asked = () => backend.received('Sync.fetch.placelist').length;

  standIns.goOffline();
  await fetchMissingStores('card', 0);
  standIns.goOnline();
  expect(asked()).toBe(0);
  await fetchMissingStores('card', 1);
  await fetchMissingStores('card', MINUTE);
  expect(asked()).toBe(1);
  await fetchMissingStores('card', MINUTE + 1);
  expect(asked()).toBe(2);
  stores = [{ id: 'shop' }];
  await fetchMissingStores('card', 3 * MINUTE);
  expect(asked()).toBe(2);
});
