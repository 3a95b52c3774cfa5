import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { AppError } from '@/core/errors/appError';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { standIns } from '@/platform/standIns';
import type { RemoteService } from '@/remote/service';
import { startTestRemote } from '@/remote/testing/testRemote';
import { setDeferredOperations } from '@/settings/deferredOperations';
import { ApiFailure } from '../../../tools/backend/http/failure';
import { type Backend, type BackendOptions, startBackend } from '../../../tools/backend/server';
import { getOffset, resetOffset } from './clock';
import type { RemoteCallOptions, RemoteRequest } from './types';

const CARD = { id: 'c1', _model: 'card', personId: 'p1', masterId: 'm1', displayName: 'Cups' };
const AT_ONCE = { maxRetries: 3, backoff: () => 0 };

const handlers: BackendOptions['handlers'] = {
  'Actions.get': ({ fields }) => ({ id: fields.id }),
  'Cards.register': () => ({ done: true, sync: [CARD] }),
  'Cards.pay': () => ({ paid: true }),
  'Offer.notified': () => ({}),
  'Images.customCardUpload': () => ({}),
  'Cards.accept': () => {
    throw new ApiFailure(409, 'request_conflict', 'Shared twice', {}, [CARD]);
  },
};
const world = [] as const;
const start = (options: Parameters<typeof startTestRemote>[0] = {}) => startTestRemote({ world, handlers, ...options });

const others: Backend[] = [];
/** A host that the tests can break apart from the first one. */
async function startOther(): Promise<Backend> {
  const backend = await startBackend({ world, handlers });
  others.push(backend);
  return backend;
}

afterEach(async () => {
  jest.useRealTimers();
  setDeferredOperations(null);
  resetOffset();
  standIns.reset();
  for (const backend of others.splice(0)) await backend.close();
});

describe('a call', () => {
  it('stores the records of a reply before its caller sees it', async () => {
    const { service, database } = await start();
    expect(await service.call('Cards', 'register', { masterId: 'm1' })).toEqual({ done: true, sync: [CARD] });
    expect(database.objectForPrimaryKey('Card', 'c1')).toMatchObject({ displayName: 'Cups' });
  });

  it('stores the records of a refusal, too', async () => {
    const { service, database } = await start();
    await expect(service.call('Cards', 'accept', { id: 'c1' }, { tenant: 'cups' })).rejects.toMatchObject({
      statusCode: 409,
      details: { tenant: 'cups', endpointKey: 'Cards.accept' },
    });
    expect(database.objectForPrimaryKey('Card', 'c1')).not.toBeNull();
  });

  it("takes a Wi-Fi's sign-in page for no answer", async () => {
    const { service, backend } = await start();
    await service.call('Cards', 'pay', { masterId: 'm1' });
    const offset = getOffset();
    backend.faults.add({ fault: { kind: 'portal' } });
    await expect(service.call('Cards', 'pay', { masterId: 'm1' }, { retry: false })).rejects.toMatchObject({
      code: 'network_offline',
    });
    expect(getOffset()).toBe(offset);
  });

  it('takes an empty answer for one, whatever the server calls it', async () => {
    const server = createServer((_, response) => void response.setHeader('Content-Type', 'text/html').end());
    await new Promise<void>((resolve) => server.listen(0, resolve));
    try {
      const { service } = await start({ hosts: () => [`http://localhost:${(server.address() as AddressInfo).port}`] });
      expect(await service.call('Cards', 'pay', { masterId: 'm1' }, { retry: false })).toBeNull();
    } finally {
      server.close();
    }
  });

  it('tells nobody who calls to whom the server only leads', async () => {
    const heard = jest.fn();
    const elsewhere = createServer((request, response) => void response.end(heard(request.headers) ?? '{}'));
    await new Promise<void>((resolve) => elsewhere.listen(0, resolve));
    const location = `http://127.0.0.1:${(elsewhere.address() as AddressInfo).port}`;
    const server = createServer((_, response) => void response.writeHead(307, { Location: location }).end());
    await new Promise<void>((resolve) => server.listen(0, resolve));
    try {
      const { service } = await start({ hosts: () => [`http://localhost:${(server.address() as AddressInfo).port}`] });
      await expect(service.call('Cards', 'pay', { masterId: 'm1' }, { retry: false })).rejects.toThrow();
      expect(heard).not.toHaveBeenCalled();
    } finally {
      server.close();
      elsewhere.close();
    }
  });

  it('compresses a long body', async () => {
    const { service, backend } = await start();
    for (const length of [1024, 1025]) {
      const text = 'ä'.repeat(length - JSON.stringify({ text: '' }).length);
      await service.call('Cards', 'pay', { masterId: 'm1', text });
      const received = backend.received('Cards.pay').at(-1);
      expect(received?.fields.text).toBe(text);
      expect(received?.headers['content-encoding']).toBe(length > 1024 ? 'gzip' : undefined);
    }
  });

  it('sends a form where the endpoint takes one, also for plain fields', async () => {
    const { service, backend } = await start();
    await service.call('Images', 'customCardUpload', { id: 'c1', options: { imageUrl: 'https://a.example/b.png' } });
    const [received] = backend.received('Images.customCardUpload');
    expect(received?.headers['content-type']).toMatch(/^multipart\/form-data; *boundary=/);
    expect(received?.fields).toEqual({ id: 'c1', options: '{"imageUrl":"https://a.example/b.png"}' });
  });

  it('fails without a request when the catalogue does not know it', async () => {
    const { service, backend } = await start();
    await expect(service.httpClient.call('Cards', 'unknown', {})).rejects.toThrow(
      'Endpoint not configured: Cards.unknown',
    );
    expect(backend.received()).toEqual([]);
  });
});

describe('equal GETs at once', () => {
  const get = (options?: RemoteCallOptions) => [{ id: 'a1' }, options] as const;

  it.each<{ why: string; calls: ReadonlyArray<ReturnType<typeof get>>; requests: number }>([
    { why: 'the same question', calls: [get(), get()], requests: 1 },
    { why: 'for two cards', calls: [get({ card: { id: 'c1' } }), get({ card: { id: 'c2' } })], requests: 2 },
    {
      why: 'with other credentials',
      calls: [get({ headers: { key: 'a' } }), get({ headers: { key: 'b' } })],
      requests: 2,
    },
    { why: 'one that can be called off', calls: [get(), get({ signal: new AbortController().signal })], requests: 2 },
  ])('are $requests requests: $why', async ({ calls, requests }) => {
    const { service, backend } = await start();
    const replies = await Promise.all(calls.map(([body, options]) => service.call('Actions', 'get', body, options)));
    expect(replies).toEqual([{ id: 'a1' }, { id: 'a1' }]);
    expect(backend.received('Actions.get')).toHaveLength(requests);
    await service.call('Actions', 'get', { id: 'a1' });
    expect(backend.received('Actions.get')).toHaveLength(requests + 1);
  });
});

it('sends a transaction once, also while the first submission waits for its next try', async () => {
  const { service, backend } = await start();
  const request: RemoteRequest = {
    method: 'POST',
    uri: 'cardmasters/m1/payments',
    body: { reqId: 'r1' },
    options: { transaction: true },
  };
  backend.faults.add({ times: 1, fault: { kind: 'status', status: 503 } });
  let second: unknown;
  const onRetry = () => {
    second = service.callRaw(request);
  };
  expect(await service.callRaw(request, { retry: { ...AT_ONCE, onRetry } })).toEqual({ paid: true });
  expect(await second).toEqual({ code: 102 });
  expect(backend.received('Cards.pay')).toHaveLength(2);
  expect(await service.callRaw(request)).toEqual({ paid: true });
});

describe('when the first host is gone', () => {
  const lost = { kind: 'drop', when: 'before' } as const;
  const silent = { kind: 'silence' } as const;
  const refused = { kind: 'status', status: 422 } as const;
  const question = { method: 'GET', uri: 'actions/a1' };
  const work = { method: 'POST', uri: 'cards', body: {} };
  const payment = ['Cards', 'pay', { masterId: 'm1' }] as const;

  it.each<{
    why: string;
    fault: typeof lost | typeof silent | typeof refused;
    ask: (service: RemoteService, options: RemoteCallOptions) => Promise<unknown>;
    retry?: false;
    tries: [first: number, second: number];
  }>([
    { why: 'a question', fault: lost, ask: (it, options) => it.callRaw(question, options), tries: [4, 1] },
    {
      why: 'an unanswered question',
      fault: silent,
      ask: (it, options) => it.callRaw(question, options),
      retry: false,
      tries: [1, 1],
    },
    { why: 'work with a key', fault: lost, ask: (it, options) => it.callRaw(work, options), tries: [4, 1] },
    { why: 'work that was refused', fault: refused, ask: (it, options) => it.callRaw(work, options), tries: [1, 0] },
    {
      why: 'a payment, whose sender asks what became of it',
      fault: lost,
      ask: (it, options) => it.call(...payment, options),
      tries: [1, 0],
    },
  ])('$why is sent $tries times', async ({ fault, ask, retry = AT_ONCE, tries: [first, second] }) => {
    const gone = await startOther();
    gone.faults.add({ fault });
    const { service, backend } = await start({ hosts: (url) => [gone.url, url] });
    if (fault === silent) jest.useFakeTimers();
    const sent = ask(service, { retry });
    if (fault === silent) {
      await until(() => gone.received().length);
      jest.advanceTimersByTime(20_000);
    }
    await (second ? sent : expect(sent).rejects.toBeInstanceOf(AppError));
    expect([gone.received().length, backend.received().length]).toEqual([first, second]);
  });

  it('the next calls go to the second at once, until the network returns', async () => {
    const gone = await startOther();
    gone.faults.add({ fault: lost });
    const { service, settings } = await start({ hosts: (url) => [gone.url, url] });
    await service.call('Actions', 'get', { id: 'a1' }, { retry: false });
    await service.call('Actions', 'get', { id: 'a2' }, { retry: false });
    expect(gone.received()).toHaveLength(1);
    emitSystemEvent(Events.NETWORK_ONLINE);
    expect(settings.getActiveApiHost('orvik')).toEqual({ host: gone.url, index: 0 });
  });
});

describe('an endpoint that keeps failing', () => {
  const pay = { masterId: 'm1' };

  async function failFiveTimes(status: number, hosts?: (url: string) => string[]) {
    const remote = await start({ hosts });
    remote.backend.faults.add({ call: 'Cards.pay', times: 5, fault: { kind: 'status', status } });
    for (let call = 0; call < 5; call += 1) {
      await expect(remote.service.call('Cards', 'pay', pay)).rejects.toMatchObject({ statusCode: status });
    }
    return remote;
  }

  it('is left alone for a while, and tried again when the app returns', async () => {
    const { service, backend } = await failFiveTimes(500);
    const refused = await service.call('Cards', 'pay', pay).catch((error: unknown) => error);
    expect(refused).toMatchObject({ code: 'request_circuit_open', details: { remainingMs: expect.any(Number) } });
    expect(backend.received()).toHaveLength(5);
    await service.call('Cards', 'register', {});
    emitSystemEvent(Events.APP_FOREGROUNDED, { networkAvailable: false });
    await expect(service.call('Cards', 'pay', pay)).rejects.toThrow();
    emitSystemEvent(Events.APP_FOREGROUNDED, { networkAvailable: true });
    expect(await service.call('Cards', 'pay', pay)).toEqual({ paid: true });
  });

  it('is asked on the next host', async () => {
    const other = await startOther();
    const { service } = await failFiveTimes(500, (url) => [url, other.url]);
    expect(await service.call('Cards', 'pay', pay)).toEqual({ paid: true });
    expect(other.received()).toHaveLength(1);
  });

  it('does not count refusals', async () => {
    const { service } = await failFiveTimes(403);
    expect(await service.call('Cards', 'pay', pay)).toEqual({ paid: true });
  });
});

describe('work that can be done later', () => {
  const deferrable = { operation: 'message_update', data: { id: 'm1' }, options: { priority: 'high' } } as const;

  it('is handed over at the first failure for want of a network', async () => {
    const { service, backend } = await start();
    const add = jest.fn(() => 'op1');
    setDeferredOperations({ add });
    backend.faults.add({ fault: { kind: 'drop', when: 'before' } });
    expect(await service.call('Offer', 'notified', {}, { deferrable })).toEqual({ code: 103 });
    expect(add.mock.calls).toEqual([['message_update', { id: 'm1' }, { priority: 'high' }]]);
    expect(backend.received()).toHaveLength(1);
  });

  it('has failed when the queue is full', async () => {
    const { service, backend } = await start();
    setDeferredOperations({ add: () => null });
    backend.faults.add({ fault: { kind: 'status', status: 500 } });
    await expect(service.call('Offer', 'notified', {}, { deferrable })).rejects.toMatchObject({ statusCode: 500 });
  });
});

it('takes from the servers of others neither records nor the time', async () => {
  const { service, database, backend } = await start();
  standIns.setDeviceTime(Date.now() - 3_600_000);
  const other = await startOther();
  const request = { method: 'POST', uri: `${other.url}/cards`, body: {} };
  expect(await service.callRaw(request, { skipAppAuth: true, headers: { 'x-orvik-signature': 's' } })).toMatchObject({
    done: true,
  });
  expect(database.objects('Card')).toHaveLength(0);
  expect(getOffset()).toBe(0);
  await service.callRaw({ ...request, uri: `${backend.url}/cards` });
  expect(database.objects('Card')).toHaveLength(1);
  expect(getOffset()).toBeGreaterThan(3_500_000);
});

it('gives up with its caller', async () => {
  const { service, backend } = await start();
  backend.faults.add({ fault: { kind: 'status', status: 503 } });
  const controller = new AbortController();
  const retry = { maxRetries: 3, backoff: () => 60_000, onRetry: () => controller.abort() };
  await expect(service.call('Offer', 'notified', {}, { retry, signal: controller.signal })).rejects.toThrow();
  expect(backend.received()).toHaveLength(1);
});

describe('after the session has ended', () => {
  it.each<[how: string, end: (service: RemoteService) => unknown]>([
    ['by a sign-out', (service) => service.clearAuthToken()],
    ['with the service', (service) => service.dispose()],
  ])('%s, nothing of a late reply is stored or answered, nor of a late refusal', async (_how, end) => {
    const { service, database, backend } = await start();
    backend.faults.add({ call: 'Cards', fault: { kind: 'delay', ms: 100 } });
    const late = [service.call('Cards', 'register', {}), service.call('Cards', 'accept', { id: 'c1' })];
    while (backend.received().length < late.length) await new Promise(setImmediate);
    await end(service);
    for (const call of late) await expect(call).rejects.toMatchObject({ message: 'The session has ended' });
    expect(database.objects('Card')).toHaveLength(0);
    expect(backend.received()).toHaveLength(late.length);
  });

  it('the next person asks for themselves what the last one was asking', async () => {
    const { service, backend } = await start();
    backend.faults.add({ times: 1, fault: { kind: 'delay', ms: 100 } });
    const late = expect(service.call('Actions', 'get', { id: 'a1' })).rejects.toThrow('The session has ended');
    while (backend.received().length === 0) await new Promise(setImmediate);
    await service.clearAuthToken();
    expect(await service.call('Actions', 'get', { id: 'a1' })).toEqual({ id: 'a1' });
    await late;
  });

  it('a waiting retry is not sent, and the next person can call', async () => {
    const { service, backend } = await start();
    backend.faults.add({ times: 1, fault: { kind: 'status', status: 503 } });
    const retry = { maxRetries: 3, backoff: () => 60_000, onRetry: () => void service.clearAuthToken() };
    await expect(service.call('Offer', 'notified', {}, { retry })).rejects.toThrow('The session has ended');
    expect(backend.received()).toHaveLength(1);
    expect(await service.call('Offer', 'notified', {})).toEqual({});
  });
});

it('stores what the product answers, and nothing that a brand’s service does by the same host', async () => {
  const { service, database } = await start({ handlers: { ...handlers, 'Brands.api': () => ({ sync: [CARD] }) } });
  await service.callRaw({ method: 'GET', uri: 'brands/cups/waiting' }, { endpointKey: 'brands.waiting' });
  expect(database.objects('Card')).toHaveLength(0);
  await service.callRaw({ method: 'POST', uri: 'cards', body: {} });
  expect(database.objects('Card')).toHaveLength(1);
});
