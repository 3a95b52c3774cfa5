import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { standIns } from '@/platform/standIns';
import * as serverClock from '@/remote/api/clock';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { AppLifecycleSyncCoordinator, refreshEntityStates } from './lifecycle';
import type { SyncOrchestrator } from './orchestrator';

let calls: string[];
let coordinator: AppLifecycleSyncCoordinator;

/** Notes the call, and fails: nobody may notice. */
const failing = (name: string) => async () => {
  calls.push(name);
  throw new Error(name);
};

beforeEach(async () => {
  jest.useFakeTimers();
  jest.spyOn(serverClock, 'syncTime').mockResolvedValue();
  await NetworkMonitor.initialize();
  calls = [];
  const syncBackground = async () => calls.push('sync');
  const refresh = (name: string) => new Proxy({}, { get: () => failing(name) });
  const services = { offerService: refresh('offers'), cardService: refresh('cards') };
  setPartyServices(services as unknown as PartyServices);
  coordinator = new AppLifecycleSyncCoordinator(
    { syncBackground } as unknown as SyncOrchestrator,
    { processDeferredActions: failing('actions') },
    { checkAndTriggerSync: failing('events') },
    { reconcileUrgentOnly: failing('search') },
  );
  coordinator.initialize();
});
afterEach(() => {
  coordinator.cleanup();
  clearPartyServices();
  NetworkMonitor.cleanup();
  standIns.reset();
  jest.restoreAllMocks();
  jest.useRealTimers();
});

const LEFT = { event: Events.APP_BACKGROUNDED, data: { platform: 'android' } };

it.each<{ why: string; event: string; data: object; offline?: boolean; expected: string[] }>([
  {
    why: 'back',
    event: Events.APP_FOREGROUNDED,
    data: { networkAvailable: true },
    expected: ['actions', 'sync', 'offers', 'cards'],
  },
  { why: 'back without a network', event: Events.APP_FOREGROUNDED, data: { networkAvailable: false }, expected: [] },
  { why: 'online again', event: Events.NETWORK_ONLINE, data: {}, expected: ['sync', 'actions'] },
  { why: 'left', ...LEFT, expected: ['events', 'sync', 'search'] },
  { why: 'left offline', ...LEFT, offline: true, expected: ['events'] },
])('$why', async ({ event, data, offline, expected }) => {
  if (offline) standIns.goOffline();
  globalEventEmitter.emit(event, data);
  await jest.advanceTimersByTimeAsync(300);
  expect(calls).toEqual(expected);
});

it('leaves once when the app comes and goes quickly', async () => {
  for (let count = 0; count < 2; count++) globalEventEmitter.emit(LEFT.event, LEFT.data);
  await jest.advanceTimersByTimeAsync(300);
  expect(calls).toEqual(['events', 'sync', 'search']);
  globalEventEmitter.emit(LEFT.event, LEFT.data);
  await jest.advanceTimersByTimeAsync(300);
  expect(calls).toHaveLength(6);
});

it("removes nothing by the phone's own clock, which anybody can set", async () => {
  jest.spyOn(serverClock, 'syncTime').mockRejectedValue(new Error('No answer'));
  await refreshEntityStates();
  expect(calls).toEqual([]);
});

it('refreshes nothing when nobody is signed in', async () => {
  clearPartyServices();
  await refreshEntityStates();
  expect(calls).toEqual([]);
});
