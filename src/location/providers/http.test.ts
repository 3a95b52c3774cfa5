import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { globalEventEmitter } from '@/core/events/bus';
import * as timing from '@/core/util/timing';
import { BaseProvider } from './chain/baseProvider';
import { HttpClient, type ProviderRequest } from './http';
import { Monitoring } from './monitoring';
import { BaseRemoteProvider } from './remoteProvider';
import { ProviderUtilities } from './utilities';

/** How the service meets the next requests, in this order; then it answers its own query. */
let behaviour: Array<number | 'silence'>;
let received: Array<Pick<IncomingMessage, 'method' | 'url' | 'headers'> & { body: string }>;
let waits: number[];
/** Passes only where the service keeps silent, however long a busy machine takes to answer. */
const PATIENCE_MS = 400;

async function serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
  let body = '';
  for await (const chunk of request) body += chunk;
  const { method, url, headers } = request;
  received.push({ method, url, headers, body });
  const next = behaviour.shift() ?? 200;
  if (next === 'silence') return void jest.advanceTimersByTime(PATIENCE_MS);
  response.writeHead(next, { 'Content-Type': 'application/json; charset=utf-8' }).end(JSON.stringify({ url }));
}

const server = createServer((request, response) => void serve(request, response));
let origin: string;

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  server.closeAllConnections();
  server.close();
});

beforeEach(() => {
  [behaviour, received, waits] = [[], [], []];
  jest.spyOn(timing, 'delay').mockImplementation(async (ms) => void waits.push(ms));
  jest.useFakeTimers();
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

describe('the client of remote providers', () => {
  const config = { timeout: PATIENCE_MS, maxRetries: 3 };
  const get = (): ProviderRequest => ({ url: `${origin}/find`, method: 'GET', params: { q: 'a b', near: undefined } });

  it('sends a query, and a body only where there can be one', async () => {
    const client = new HttpClient();
    expect(await client.makeRequest({ ...get(), data: { a: 1 } }, config)).toMatchObject({
      status: 200,
      data: { url: '/find?q=a+b' },
      url: `${origin}/find?q=a+b`,
    });
    await client.makeRequest({ url: origin, method: 'POST', data: { a: 1 } }, config);
    expect(received.map(({ body }) => body)).toEqual(['', '{"a":1}']);
  });

  it('waits longer before every further try, and throws what went wrong last', async () => {
    behaviour = [500, 500, 500, 500];
    const client = new HttpClient();
    const monitoring = new Monitoring();
    client.setMonitoring(monitoring);
    await expect(client.makeRequest(get(), config, 'maps')).rejects.toThrow('HTTP 500: Internal Server Error');
    expect(waits).toEqual([1000, 2000, 4000]);
    expect(monitoring.getMetrics('maps', 'http_request')).toMatchObject({ totalOperations: 1, errorCount: 1 });
  });

  it('tells a refusal by its status, not by digits in a message', async () => {
    behaviour = [404];
    await expect(new HttpClient().makeRequest(get(), config)).rejects.toThrow('HTTP 404: Not Found');
    expect(received).toHaveLength(1);
    behaviour = ['silence'];
    await expect(new HttpClient().makeRequest(get(), config)).resolves.toMatchObject({ status: 200 });
  });

  it('keeps to the rate that a provider allows', async () => {
    jest.mocked(timing.delay).mockImplementation(() => new Promise(() => undefined));
    const client = new HttpClient();
    const calls = [1, 2, 3].map(() => client.makeRequest(get(), { ...config, rateLimitPerSecond: 2 }, 'maps'));
    await Promise.all(calls.slice(0, 2));
    expect(received).toHaveLength(2);
  });
});

describe('a provider of the remote registry', () => {
  class Finder extends BaseRemoteProvider<string, unknown> {
    constructor(utilities = new ProviderUtilities(globalEventEmitter)) {
      super('finder', { timeout: PATIENCE_MS, maxRetries: 0, baseUrl: `${origin}/v1/`, apiKey: 'k' }, utilities);
    }
    isAvailable = async () => true;
    getCapabilities = async () => ({ features: [] });
    protected buildRequest = (q: string) => ({
      url: this.buildUrl('find', { q }),
      method: 'GET',
      headers: this.buildCommonHeaders(),
    });
    protected parseResponse = (data: unknown) => data;
  }

  it('asks its service, and turns a failure into an error of the app', async () => {
    const utilities = new ProviderUtilities(globalEventEmitter);
    const finder = new Finder(utilities);
    expect(await finder.makeRequest('tea')).toEqual({ url: '/v1/find?q=tea' });
    expect(received[0]?.headers.authorization).toBe('Bearer k');
    behaviour = [401];
    await expect(finder.makeRequest('tea')).rejects.toMatchObject({
      code: 'provider_invalid_credentials',
      details: { provider: 'finder', category: 'remote', operation: 'api_request' },
    });
    expect(utilities.monitoring.getMetrics('finder')).toMatchObject({
      api_request: { successCount: 1, errorCount: 1, successRate: 0.5 },
    });
  });
});

describe('a provider that sends its own requests', () => {
  class Payer extends BaseProvider {
    isAvailable = async () => true;
    getCapabilities = async () => ({ features: ['payment'], regions: [], metadata: {} });
    getProviderType(): string {
      return 'payment';
    }
    pay = () => this.makeRequest(`${origin}/pay`, { method: 'POST', body: '{}' });
  }

  it.each([
    { why: 'a refusal', replies: [404], tries: 1, code: 'request_invalid', message: 'HTTP 404: Not Found' },
    {
      why: 'three failures',
      replies: [503, 502, 503],
      tries: 3,
      code: 'provider_network_error',
      message: 'Request failed after 3 attempts: HTTP 503: Service Unavailable',
    },
    {
      why: 'silence, since it may have been heard',
      replies: ['silence' as const],
      tries: 1,
      code: 'provider_timeout',
      message: 'Request timed out after 400ms',
    },
  ])('gives up after $why', async ({ replies, tries, code, message }) => {
    behaviour = [...replies];
    const details = { provider: 'payer', category: 'payment' };
    await expect(new Payer('payer', { timeout: PATIENCE_MS }).pay()).rejects.toMatchObject({ code, message, details });
    expect(received).toHaveLength(tries);
  });

  it('takes zero for "not set", and no nameless provider', () => {
    expect(new Payer('payer', { timeout: 0, maxRetries: 0 })).toMatchObject({ timeout: 5000, maxRetries: 3 });
    expect(() => new Payer('', {})).toThrow(
      expect.objectContaining({ code: 'provider_invalid_config', details: { provider: '', category: 'payment' } }),
    );
  });
});
