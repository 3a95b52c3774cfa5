import { globalEventEmitter } from '@/core/events/bus';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { standIns } from '@/platform/standIns';
import { startTestRemote } from '@/remote/testing/testRemote';
import { setDeferredOperations } from '@/settings/deferredOperations';
import { createPermissionRepositoryService } from '@/settings/permissions/permissionRepository';
import { getSyncEngine, resetSyncEngine } from '../sync/models/models';
import { executeDeferredAction, initDeferredActions } from './handlers';
import { runOperation } from './operations';

afterEach(() => {
  initDeferredActions(null);
  clearPartyServices();
  resetSyncEngine();
});

/** A service that notes how it was called. */
function recording(calls: unknown[][]): object {
  return new Proxy(
    {},
    {
      get:
        (_, name) =>
        async (...args: unknown[]) =>
          calls.push([name, ...args]),
    },
  );
}

const at = '2025-01-02T03:04:05.000Z';
const time = new Date(at);

it.each([
  {
    name: 'offers_redeem',
    data: { id: 'o', personId: 'p', options: { channel: 'store' } },
    call: ['redeemOffer', 'o', 'p', { channel: 'store' }],
  },
  {
    name: 'offers_notified',
    data: { idList: ['o'], at, view: 'list' },
    call: ['markOffersAsNotified', ['o'], time, 'list', undefined],
  },
  { name: 'cards_accept', data: { id: 'c', at }, call: ['acceptCard', 'c', time, { deferOnFailure: false }] },
  { name: 'cards_decline', data: { id: 'c' }, call: ['declineCard', 'c', undefined, { deferOnFailure: false }] },
  {
    name: 'cards_notified',
    data: { idList: ['c'], at: time.getTime() },
    call: ['markNotified', ['c'], time, { deferOnFailure: false }],
  },
  {
    name: 'cards_uploadimage',
    data: { cardId: 'c', image: { id: 'i' } },
    call: ['uploadAndUpdateCardImage', 'c', { id: 'i' }],
  },
  { name: 'person_uploadimage', data: { image: { original: 'f' } }, call: ['uploadProfileImage', { original: 'f' }] },
  { name: 'person_deleteimage', data: { imageId: 'i' }, call: ['deleteProfileImage', 'i'] },
  {
    name: 'reward_notify_stamps',
    data: { rewardId: 'r', transactionId: 't', view: 'card', at },
    call: ['notifyStamps', 'r', 't', 'card', time, { deferOnFailure: false }],
  },
  { name: 'message_update', data: { id: 'm', deletedAt: at }, call: ['updateRemote', 'm', { deletedAt: time }] },
])('$name reaches its service', async ({ name, data, call }) => {
  const calls: unknown[][] = [];
  const service = recording(calls);
  initDeferredActions(() => new Proxy({}, { get: () => service }));
  await runOperation(name, data);
  expect(calls).toEqual([call]);
});

it.each([
  { object: 'cups', action: 'fold', services: {}, message: 'No handlers registered for object: cups' },
  { object: 'cards', action: 'toString', services: {}, message: 'No handler registered for cards.toString' },
  { object: 'messages', action: 'update', services: {}, message: 'MessageService not available' },
  { object: 'cardmaster', action: 'notified', services: null, message: 'Service resolver not initialized' },
])('fails with "$message"', async ({ object, action, services, message }) => {
  initDeferredActions(services && (() => services));
  await expect(executeDeferredAction(object, action, {})).rejects.toThrow(message);
});

describe('over the network', () => {
  it('tells the server of tokens, capabilities and permissions', async () => {
    const { backend } = await startTestRemote({ world: [] });
    const permissionRepository = createPermissionRepositoryService(globalEventEmitter);
    setPartyServices({ permissionRepository } as PartyServices);
    await runOperation('token_sync', { provider: 'push', token: '' });
    await runOperation('capability_sync', { capabilities: ['nfc'] });
    await runOperation('permission_sync', {});
    expect(backend.received('Installations.register').map(({ fields }) => fields)).toMatchObject([
      { tokens: { push: { token: null, modifiedAt: expect.any(String) } } },
      { capabilities: ['nfc'] },
      { permissions: expect.arrayContaining([expect.objectContaining({ feature: 'camera', status: 'unknown' })]) },
    ]);
  });

  it('leaves permissions to the queue at the first failure, before the app can end', async () => {
    const { service } = await startTestRemote({ world: [] });
    setPartyServices({ remoteService: service } as PartyServices);
    const repository = createPermissionRepositoryService(globalEventEmitter);
    await repository.waitForPendingBackgroundTasks();
    const add = jest.fn(() => 'id');
    setDeferredOperations({ add });
    standIns.goOffline();
    await repository.syncPermissionsToBackend();
    expect(add.mock.calls).toEqual([['permission_sync', {}, { priority: 'high' }]]);
    setDeferredOperations(null);
    await repository.dispose();
  });

  it('fetches a row again that could not be written', async () => {
    const row = { id: 'm1', _model: 'merchant', name: 'Cups' };
    const { backend, database } = await startTestRemote({ world: [{ owner: null, row }] });
    await runOperation('sync_refetch_item', { modelName: 'Merchant', itemId: 'm1' });
    expect(database.objectForPrimaryKey('Merchant', 'm1')).toMatchObject({ name: 'Cups' });
    backend.faults.add({ fault: { kind: 'status', status: 422, code: 'request_validation_error' } });
    const again = runOperation('sync_refetch_item', { modelName: 'Merchant', itemId: 'm1' });
    await expect(again).rejects.toMatchObject({ code: 'request_validation_error' });
    getSyncEngine().dispose();
    await expect(runOperation('sync_refetch_item', { modelName: 'Merchant', itemId: 'm1' })).rejects.toThrow(
      'refetch failed',
    );
  });
});
