import { globalEventEmitter, OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { addressOf } from '@/platform/address';
import { standIns } from '@/platform/standIns';
import { WebSocketClient } from './sockets';

const SOCKET_EVENTS = [Events.SOCKET_OPEN, Events.SOCKET_MESSAGE, Events.SOCKET_ERROR, Events.SOCKET_CLOSE];
const URL = addressOf('wss://sales.example');

let client: WebSocketClient;
let heard: Array<[event: string, data: unknown]>;
let ownHeard: object[];
let stops: Array<() => void>;

const peers = () => standIns.socketPeers;
const lastPeer = () => {
  const peer = peers().at(-1);
  if (!peer) throw new Error('No socket was opened');
  return peer;
};
/** Lets timers and the events of sockets come due. */
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(Math, 'random').mockReturnValue(0.5);
  heard = [];
  ownHeard = [];
  const bus = new OrvikEventEmitter();
  bus.on('socket:message', (data: object) => ownHeard.push(data));
  stops = SOCKET_EVENTS.map((event) => globalEventEmitter.on(event, (data) => heard.push([event, data])));
  client = new WebSocketClient(bus);
});
afterEach(() => {
  client.cleanup();
  for (const stop of stops) stop();
  standIns.reset();
  jest.restoreAllMocks();
  jest.useRealTimers();
});

async function open(options?: { source?: string; retries?: number }): Promise<string> {
  const opening = client.connect(URL, ['v1'], options);
  await pass(1);
  return opening;
}

it('names each by an id that nobody can tell from another one', async () => {
  jest.mocked(Math.random).mockRestore();
  const [one, other] = [await open(), await open()];
  expect(one.slice(-16)).not.toBe(other.slice(-16));
});

it('carries messages both ways under one id', async () => {
  const id = await open({ source: 'page' });
  await client.send(id, 'text');
  await client.send(id, { a: 1 });
  expect(lastPeer()).toMatchObject({ url: URL, protocols: ['v1'], sent: ['text', '{"a":1}'] });
  lastPeer().say('{"b":2}');
  lastPeer().say('plain');
  expect(ownHeard).toEqual([
    { id, message: { b: 2 } },
    { id, message: 'plain' },
  ]);
  expect(heard).toEqual([
    [Events.SOCKET_OPEN, { id, socketSource: 'page' }],
    [Events.SOCKET_MESSAGE, { id, socketSource: 'page', message: '{"b":2}' }],
    [Events.SOCKET_MESSAGE, { id, socketSource: 'page', message: 'plain' }],
  ]);
});

it.each([
  ['refuse', 'WebSocket connection failed: error'],
  ['ignore', 'WebSocket connection timeout'],
] as const)('gives up a socket whose first opening fails: %s', async (answer, message) => {
  standIns.answerSockets(answer);
  const failed = expect(client.connect(URL)).rejects.toThrow(message);
  await pass(10_000);
  await failed;
  standIns.answerSockets('accept');
  await pass(60_000);
  expect(peers()).toHaveLength(1);
});

it.each([
  [undefined, [1000, 2000, 4000, 8000, 16_000]],
  [2, [1000, 2000]],
])('opens a dropped socket again, %p times at most, after longer and longer waits', async (retries, waits) => {
  const id = await open({ retries });
  standIns.answerSockets('refuse');
  lastPeer().hangUp();
  for (const [index, wait] of waits.entries()) {
    await pass(wait - 100);
    expect(peers()).toHaveLength(index + 1);
    await pass(101);
    expect(peers()).toHaveLength(index + 2);
  }
  await pass(100_000);
  expect(peers()).toHaveLength(waits.length + 1);
  await expect(client.send(id, '')).rejects.toThrow(`Socket not found: ${id}`);
});

it('counts the attempts anew once the socket is open again', async () => {
  const id = await open({ retries: 1 });
  for (let drop = 0; drop < 3; drop += 1) {
    lastPeer().hangUp();
    await expect(client.send(id, '')).rejects.toThrow(`Socket not connected: ${id}`);
    await pass(1100);
    await client.send(id, 'back');
  }
  expect(lastPeer().sent).toEqual(['back']);
});

it('waits for the network without using up attempts', async () => {
  await open({ retries: 1 });
  lastPeer().hangUp();
  await pass(500);
  globalEventEmitter.emit(Events.NETWORK_CHANGED, { isConnected: false });
  await pass(60_000);
  expect(peers()).toHaveLength(1);
  globalEventEmitter.emit(Events.NETWORK_ONLINE, {});
  await pass(1100);
  expect(peers()).toHaveLength(2);
});

it('lets go of a socket that nobody wants or that is refused', async () => {
  const refused = await open();
  lastPeer().hangUp(4001, 'Unauthorized');
  const closed = await open({ source: 'a' });
  const kept = await open({ source: 'b' });
  client.clean('a');
  await pass(60_000);
  expect(peers()).toHaveLength(3);
  for (const id of [refused, closed]) await expect(client.send(id, '')).rejects.toThrow('Socket not found');
  await client.send(kept, 'still here');
});

it('drops an attempt that took too long, before it opens beside the next', async () => {
  const id = await open();
  standIns.answerSockets('ignore');
  lastPeer().hangUp();
  await pass(11_000);
  standIns.answerSockets('accept');
  await pass(2100);
  await client.send(id, 'once');
  expect(peers().map(({ sent }) => sent)).toEqual([[], [], ['once']]);
});
