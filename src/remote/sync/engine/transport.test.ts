import { startTestRemote } from '@/remote/testing/testRemote';
import type { BackendOptions } from '../../../../tools/backend/server';
import { createSyncTransport, type SyncRequest } from './transport';

const REQUEST: SyncRequest = { modelType: 'CardMaster', objectsUp: [], syncUntil: 7, limit: 100, background: false };
const AT_ONCE = { backoff: () => 0 };

const start = (reply: unknown, handlers: BackendOptions['handlers'] = { 'Sync.sync': () => reply }) =>
  startTestRemote({ world: [], handlers });

it.each([
  { why: 'an empty reply', reply: {}, expected: { objects: [], syncUntil: 7, partial: false } },
  {
    why: 'a flag that is none',
    reply: { objects: null, syncUntil: 9, partial: 'true' },
    expected: { objects: [], syncUntil: 9, partial: false },
  },
])('reads $why', async ({ reply, expected }) => {
  await start(reply);
  expect(await createSyncTransport().sync(REQUEST)).toEqual(expected);
});

it.each([
  { reply: [], reason: 'response must be an object' },
  { reply: { objects: {} }, reason: 'objects must be an array' },
  { reply: { syncUntil: null }, reason: 'syncUntil must be a number' },
])('refuses a reply at once: $reason', async ({ reply, reason }) => {
  const { backend } = await start(reply);
  const failure = `Sync error: Invalid sync response: ${reason}`;
  await expect(createSyncTransport({ retry: AT_ONCE }).sync(REQUEST)).rejects.toThrow(failure);
  expect(backend.received()).toHaveLength(1);
});

it('tries again when the server is at fault, and not when it refuses', async () => {
  const { backend } = await start({});
  const transport = createSyncTransport({ retry: AT_ONCE });
  backend.faults.add({ times: 2, fault: { kind: 'status', status: 500 } });
  await transport.sync(REQUEST);
  expect(backend.received()).toHaveLength(3);
  backend.faults.add({ fault: { kind: 'status', status: 422, code: 'request_validation_error' } });
  await expect(transport.sync(REQUEST)).rejects.toMatchObject({ code: 'request_validation_error' });
  expect(backend.received()).toHaveLength(4);
});

it.each([
  { kind: 'status', status: 500 },
  { kind: 'status', status: 503 },
  { kind: 'drop', when: 'before' },
] as const)('gives up after four requests when the server stays away: %j', async (fault) => {
  const { backend } = await start({});
  backend.faults.add({ times: 100, fault });
  await expect(createSyncTransport({ retry: AT_ONCE }).sync(REQUEST)).rejects.toThrow();
  expect(backend.received()).toHaveLength(4);
});

it('fetches by id, with the rows under either name', async () => {
  const { backend } = await start(null, { 'Sync.fetch': () => ({ sync: [], notFound: ['b'] }) });
  const request = { modelType: 'Card', objectIds: ['a', 'b'], options: { deep: true }, syncUntil: 3 };
  expect(await createSyncTransport().fetch(request)).toEqual({ objects: [], notFound: ['b'] });
  expect(backend.received('Sync.fetch.card')[0]?.fields).toEqual({
    objectIds: ['a', 'b'],
    options: { deep: true, syncUntil: 3 },
  });
});

it('follows partial replies itself when asked to, ten at most, and uploads with the first only', async () => {
  let page = 0;
  const { backend } = await start(null, {
    'Sync.sync': () => ({ objects: [{ id: ++page }], syncUntil: page, partial: true }),
  });
  const reply = await createSyncTransport({ enablePartialSync: true }).sync({ ...REQUEST, objectsUp: [{ id: 'c' }] });
  expect(reply).toMatchObject({ syncUntil: 10, partial: false });
  expect(reply.objects).toHaveLength(10);
  expect(backend.received().map(({ fields }) => fields.objectsUp)).toEqual([[{ id: 'c' }], ...Array(9).fill([])]);
});
