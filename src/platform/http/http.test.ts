import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { gunzipSync } from 'node:zlib';
import { addressOf } from '@/platform/address';
import { files } from '@/platform/files';
import { sendHttp } from '@/platform/http';
import { standIns } from '@/platform/standIns';
import type { HttpRequest } from './types';

interface Received {
  method?: string;
  headers: IncomingMessage['headers'];
  body: Buffer;
}

let server: Server;
let url: string;
let received: Received;
/** How the server answers the next request. */
let answer: (response: ServerResponse) => void;

beforeAll(async () => {
  server = createServer(async (request, response) => {
    const chunks: Buffer[] = [];
    for await (const chunk of request) chunks.push(chunk);
    received = { method: request.method, headers: request.headers, body: Buffer.concat(chunks) };
    answer(response);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});

afterAll(() => {
  server.closeAllConnections();
  server.close();
});

beforeEach(() => {
  answer = (response) => response.end('done');
});

afterEach(() => standIns.reset());

it('answers any status as a reply, with header names in lower case', async () => {
  answer = (response) => response.writeHead(503, 'Busy', { 'Retry-After': '7' }).end('{"error":1}');
  const reply = await sendHttp({ method: 'GET', url: addressOf(url), body: '' });
  expect(reply).toMatchObject({ status: 503, statusText: 'Busy', text: '{"error":1}' });
  expect(reply.headers['retry-after']).toBe('7');
  expect(reply.headers.date).toBeDefined();
});

it.each<[string, Partial<HttpRequest>, number, string | undefined]>([
  ['follows a server with a question', {}, 200, 'GET'],
  ['takes no body there', { method: 'POST', body: 'secret' }, 307, undefined],
  ['takes nothing there that is for one server', { isPersonal: true }, 307, undefined],
])('%s', async (_what, request, status, method) => {
  const other = createServer((asked, response) => void response.end(asked.method));
  await new Promise<void>((resolve) => other.listen(0, '127.0.0.1', resolve));
  const heard = jest.fn();
  other.on('request', ({ method: how }) => heard(how));
  const location = `http://127.0.0.1:${(other.address() as AddressInfo).port}`;
  answer = (response) => response.writeHead(307, { Location: location }).end();
  expect(await sendHttp({ method: 'GET', url: addressOf(url), ...request })).toMatchObject({ status });
  expect(heard.mock.calls).toEqual(method ? [[method]] : []);
  other.closeAllConnections();
  other.close();
});

it('compresses a text that has the header for it', async () => {
  const text = JSON.stringify({ card: 'ä'.repeat(2000) });
  await sendHttp({ method: 'POST', url: addressOf(url), headers: { 'Content-Encoding': 'gzip' }, body: text });
  expect(received.headers['content-encoding']).toBe('gzip');
  expect(gunzipSync(received.body).toString()).toBe(text);
});

it('sends a form with a stored file, under a boundary that the server can read', async () => {
  const path = `${files.temporaryPath}/face.png`;
  const picture = Buffer.from([0x89, 0x50, 0x0d, 0x0a, 0x00, 0xff]);
  await files.write(path, picture.toString('base64'), 'base64');
  await sendHttp({
    method: 'POST',
    url: addressOf(url),
    headers: { 'Content-Type': 'multipart/form-data' },
    body: {
      fields: [
        ['file', { uri: `file://${path}`, name: 'face.png', type: 'image/png' }],
        ['cardId', 'ä1'],
      ],
    },
  });
  const form = await new Response(new Uint8Array(received.body), {
    headers: { 'Content-Type': received.headers['content-type'] ?? '' },
  }).formData();
  expect(form.getAll('cardId')).toEqual(['ä1']);
  const [file]: unknown[] = form.getAll('file');
  if (!(file instanceof Blob)) throw new Error('No file arrived');
  expect(file).toMatchObject({ name: 'face.png', type: 'image/png' });
  expect(Buffer.from(await file.arrayBuffer())).toEqual(picture);
});

describe('without a reply', () => {
  const controller = new AbortController();
  const stall = () => undefined;
  const letTimePass = () => jest.advanceTimersByTime(60_000);
  const stallInBody = (response: ServerResponse) =>
    void response.writeHead(200).write('half', () => setImmediate(letTimePass));

  beforeEach(() => jest.useFakeTimers({ doNotFake: ['setImmediate'] }));
  afterEach(() => jest.useRealTimers());

  it.each<{ why: string; kind: string; request?: Partial<HttpRequest>; behave: typeof answer; before?: () => void }>([
    { why: 'no headers in time', kind: 'timeout', request: { timeout: 60_000 }, behave: letTimePass },
    { why: 'no complete body in time', kind: 'timeout', request: { timeout: 60_000 }, behave: stallInBody },
    {
      why: 'the caller gives up',
      kind: 'aborted',
      request: { signal: controller.signal },
      behave: () => controller.abort(),
    },
    { why: 'the caller had given up before', kind: 'aborted', request: { signal: AbortSignal.abort() }, behave: stall },
    { why: 'the connection breaks', kind: 'unreachable', behave: (response) => response.destroy() },
    { why: 'no network', kind: 'offline', behave: stall, before: standIns.goOffline },
    { why: 'the network goes meanwhile', kind: 'offline', behave: standIns.goOffline },
  ])('fails as $kind: $why', async ({ kind, request, behave, before }) => {
    answer = behave;
    before?.();
    await expect(sendHttp({ method: 'GET', url: addressOf(url), ...request })).rejects.toMatchObject({
      name: 'HttpFailure',
      kind,
    });
  });
});
