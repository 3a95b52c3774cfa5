/**
 * The backend that development and tests run against: a small honest peer that speaks the
 * product's protocol over HTTP, keeps its records in memory or in a file, and misbehaves
 * when told to.
 */
import { existsSync, readFileSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { isObject, type PlainObject } from '@/core/util/objects';
import { readBody } from './body';
import { Call, type Handlers, type Peer, RowStream } from './call';
import { accountCalls } from './calls/accounts';
import { personCalls } from './calls/persons';
import { syncCalls } from './calls/sync';
import { OneTimeCodes } from './codes';
import { ApiFailure } from './failure';
import { type Fault, type FaultRule, Faults } from './faults';
import { IdempotentWork } from './idempotency';
import { WORLD_ORIGIN } from './origin';
import { Records } from './records';
import { findRoute } from './routes';
import { keepInFile } from './storage';
import { type Identity, Tokens } from './tokens';
import { buildWorld, type World } from './world/world';

const HANDLERS: Handlers = { ...accountCalls, ...syncCalls, ...personCalls };
const IMAGES = join(__dirname, 'world/images');
const REMEMBERED_CALLS = 500;

export interface BackendOptions {
  /** 0 takes any free port. */
  port?: number;
  /** The records to begin with; the invented world without it. */
  world?: World;
  /** Where changes outlive the process; without it they end with it. */
  file?: string;
  /** Told of every one-time code. */
  onCode?: (mobile: string, code: string) => void;
}

export interface ReceivedCall {
  name: string;
  fields: PlainObject;
  headers: Readonly<Record<string, string>>;
}

export interface Backend {
  url: string;
  records: Records;
  tokens: Tokens;
  codes: OneTimeCodes;
  faults: Faults;
  /** What the app is told of its own versions at launch. */
  versions: Peer['versions'];
  /** The latest calls that arrived, oldest first, whether or not they were answered. */
  received: (name?: string) => ReceivedCall[];
  /** A token as the person gets it at sign-in. */
  signIn: (personId: string) => string;
  close: () => Promise<void>;
}

/** Ends the connection without an answer, as a dead network does. */
class Dropped extends Error {}

function installationOf(header: string | undefined): string {
  try {
    const payload: unknown = JSON.parse(Buffer.from(header?.split('.')[1] ?? '', 'base64url').toString());
    return isObject(payload) && typeof payload.id === 'string' ? payload.id : 'unknown';
  } catch {
    return 'unknown';
  }
}

function crossOrigin(request: IncomingMessage): Record<string, string> {
  return {
    'Access-Control-Allow-Origin': request.headers.origin ?? '*',
    'Access-Control-Allow-Methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
    'Access-Control-Allow-Headers': request.headers['access-control-request-headers'] ?? '*',
    'Access-Control-Expose-Headers': 'Date, Retry-After, x-amzn-requestid',
    'Access-Control-Max-Age': '600',
    'Cross-Origin-Resource-Policy': 'cross-origin',
  };
}

const ndjson = ({ rows, trailer }: RowStream): string =>
  [...rows, { ...trailer, objects: rows.length }].map((line) => `${JSON.stringify(line)}\n`).join('');

export async function startBackend(options: BackendOptions = {}): Promise<Backend> {
  const records = new Records();
  const world = options.world ?? buildWorld();
  const storage = keepInFile(records, world, options.file);
  const tokens = new Tokens('orvik-stand-in');
  const codes = new OneTimeCodes(options.onCode ?? (() => undefined));
  const faults = new Faults();
  const idempotent = new IdempotentWork();
  const peer: Peer = { records, tokens, codes, versions: { latest: '6.4.0', minimum: '6.0.0' } };
  const received: ReceivedCall[] = [];

  /** Whose token the request carries; null for a request signed by its installation alone. */
  function identify(name: string, headers: Record<string, string>): Identity | null {
    const token = headers.authorization?.replace(/^Bearer /, '');
    if (token) {
      const identity = tokens.read(token, name === 'Accounts.refreshToken');
      const account = identity && records.find('account', identity.accountId);
      if (account && !account.row.deletedAt) return identity;
    } else if (headers['x-orvik-signature']) return null;
    throw new ApiFailure(401, 'request_unauthorized');
  }

  async function answer(request: IncomingMessage, url: URL, response: ServerResponse): Promise<void> {
    const receivedAt = Date.now();
    const method = request.method ?? 'GET';
    const route = findRoute(method, url.pathname);
    if (!route) throw new ApiFailure(404, 'request_not_found', `${method} ${url.pathname} is not a call`);
    const { fields, files } = await readBody(request);
    const headers: Record<string, string> = {};
    for (const [name, value] of Object.entries(request.headers)) headers[name] = String(value);
    const all = { ...fields, ...Object.fromEntries(url.searchParams), ...route.params };
    received.push({ name: route.name, fields: all, headers });
    if (received.length > REMEMBERED_CALLS) received.shift();

    const met = faults.take(route.name);
    await meet(met, response);
    const call = new Call(
      route.name,
      all,
      files,
      installationOf(headers['x-orvik-install']),
      receivedAt,
      identify(route.name, headers),
    );
    const handler = HANDLERS[route.name] ?? HANDLERS[route.name.replace(/\.\w+$/, '')];
    if (!handler) throw new ApiFailure(501, 'request_server_error', `${route.name} is not built yet`);
    const work = async () => handler(call, peer);
    const key = headers['idempotency-key'];
    const result = key
      ? await idempotent.run(`${call.installationId} ${route.name} ${key}`, JSON.stringify(all), work)
      : await work();
    if (met.some((fault) => fault.kind === 'drop')) throw new Dropped();

    const text = result instanceof RowStream ? ndjson(result) : JSON.stringify(result);
    const type = result instanceof RowStream ? 'application/x-ndjson' : 'application/json';
    const broken = met.some((fault) => fault.kind === 'brokenJson');
    response.writeHead(200, { 'Content-Type': type });
    response.end(ownAddress(broken ? text.slice(0, -2) : text, request));
  }

  async function meet(met: readonly Fault[], response: ServerResponse): Promise<void> {
    for (const fault of met) {
      if (fault.kind === 'delay') await wait(fault.ms);
      if (fault.kind === 'drop' && fault.when === 'before') throw new Dropped();
      if (fault.kind !== 'status') continue;
      if (fault.retryAfterSeconds !== undefined) response.setHeader('Retry-After', fault.retryAfterSeconds);
      throw new ApiFailure(fault.status, fault.code ?? 'request_server_error');
    }
  }

  /** Other programs than a test tell the backend here how to behave. */
  async function control(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { fields } = await readBody(request);
    if (fields.clear) faults.clear();
    if (isObject(fields.fault)) faults.add(fields as unknown as FaultRule);
    if (fields.expireTokens) tokens.expireAll();
    if (typeof fields.tokenLifetimeSeconds === 'number') tokens.lifetimeSeconds = fields.tokenLifetimeSeconds;
    response.writeHead(204).end();
  }

  function sendImage(path: string, response: ServerResponse): void {
    const [, folder, name = ''] = path.split('/');
    const upload = folder === 'uploads' ? records.find('image', name)?.row : undefined;
    const file = join(IMAGES, name);
    if (upload?.content && !upload.deletedAt) {
      response.writeHead(200, { 'Content-Type': String(upload.type) });
      response.end(Buffer.from(String(upload.content), 'base64'));
    } else if (folder === 'images' && /^[\w-]+\.webp$/.test(name) && existsSync(file)) {
      response.writeHead(200, { 'Content-Type': 'image/webp', 'Cache-Control': 'max-age=3600' });
      response.end(readFileSync(file));
    } else response.writeHead(404).end();
  }

  async function handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(request.url ?? '/', 'http://backend');
    for (const [name, value] of Object.entries(crossOrigin(request))) response.setHeader(name, value);
    try {
      if (request.method === 'OPTIONS' || request.method === 'HEAD') response.writeHead(204).end();
      else if (url.pathname === '/control') await control(request, response);
      else if (request.method === 'GET' && /^\/(images|uploads)\/[^/]+$/.test(url.pathname)) {
        sendImage(url.pathname, response);
      } else await answer(request, url, response);
    } catch (cause) {
      if (cause instanceof Dropped) request.socket.destroy();
      else sendFailure(cause, response);
    }
  }

  const server = createServer((request, response) => void handle(request, response));
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(options.port ?? 0, resolve);
  });

  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    records,
    tokens,
    codes,
    faults,
    versions: peer.versions,
    received: (name) => received.filter((call) => !name || call.name === name),
    signIn(personId) {
      const account = records.all('account').find(({ row }) => row.personId === personId);
      if (!account) throw new Error(`No account of person ${personId}`);
      return tokens.issue({ personId, accountId: account.row.id });
    },
    close: () =>
      new Promise((resolve) => {
        storage.save();
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}

/** Stored links name no address of ours; the caller gets the one it reached us by. */
const ownAddress = (text: string, request: IncomingMessage): string =>
  text.replaceAll(WORLD_ORIGIN, `http://${request.headers.host}`);

function sendFailure(cause: unknown, response: ServerResponse): void {
  const failure =
    cause instanceof ApiFailure
      ? cause
      : new ApiFailure(500, 'request_server_error', cause instanceof Error ? cause.message : String(cause));
  const { status, code, message, details } = failure;
  response.writeHead(status, { 'Content-Type': 'application/json' });
  response.end(JSON.stringify({ error: { code, message, details } }));
}
