/**
 * The backend that development and tests run against: a small honest peer that speaks the
 * product's protocol over HTTP, keeps its records in memory or in a file, and misbehaves
 * when told to.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import { Call, type Handlers, type Peer } from './call';
import { accountCalls } from './calls/accounts';
import { actionCalls } from './calls/actions';
import { brandCalls } from './calls/brands';
import { invitationCalls } from './calls/cards/invitations';
import { photoCalls } from './calls/cards/photos';
import { registrationCalls } from './calls/cards/registration';
import { sharingCalls } from './calls/cards/sharing';
import { shopCalls } from './calls/commerce/catalogue';
import { orderCalls } from './calls/commerce/orderDesk';
import { messageCalls } from './calls/messages';
import { offerCalls } from './calls/offers';
import { passkeyCalls } from './calls/passkeys';
import { paymentCalls } from './calls/payments';
import { personCalls } from './calls/persons';
import { rewardCalls } from './calls/rewards';
import { syncCalls } from './calls/sync';
import { holderOf, readCardToken } from './cardTokens';
import { Challenges } from './challenges';
import { OneTimeCodes } from './codes';
import { obey } from './control';
import { findMapCall } from './geocoding/services';
import { readBody } from './http/body';
import { allowOtherOrigins, sendFailure, sendPortal, sendResult, writeResult } from './http/exchange';
import { ApiFailure } from './http/failure';
import { Diverted, Dropped, damaged, depart, type Fault, Faults, meet } from './http/faults';
import { sendFile } from './http/files';
import { IdempotentWork } from './http/idempotency';
import { findRoute } from './http/routes';
import { sendSite } from './http/sites';
import { Sockets } from './http/sockets';
import { pusher } from './pushes';
import { Records } from './records';
import { Seals } from './seals';
import { keepInFile } from './storage';
import { type Identity, Tokens } from './tokens';
import { buildWorld, type World } from './world/world';

/** What each call does; an area of the app adds its own file of them. */
const HANDLERS: Handlers = {
  ...accountCalls,
  ...syncCalls,
  ...personCalls,
  ...registrationCalls,
  ...invitationCalls,
  ...photoCalls,
  ...orderCalls,
  ...sharingCalls,
  ...passkeyCalls,
  ...actionCalls,
  ...offerCalls,
  ...rewardCalls,
  ...messageCalls,
  ...brandCalls,
  ...shopCalls,
  ...paymentCalls,
};
const REMEMBERED_CALLS = 500;

export interface BackendOptions {
  /** 0 takes any free port. */
  port?: number;
  /** The records to begin with; the invented world without it. */
  world?: World;
  /** Where changes outlive the process; without it they end with it. */
  file?: string;
  /** What single calls do, in place of their usual work. */
  handlers?: Handlers;
  /** Told of every one-time code. */
  onCode?: (mobile: string, code: string) => void;
}

interface ReceivedCall {
  name: string;
  fields: PlainObject;
  headers: Readonly<Record<string, string>>;
}

export interface Backend extends Peer {
  url: string;
  faults: Faults;
  sockets: Sockets;
  /** The latest calls that arrived, oldest first, whether or not they were answered. */
  received: (name?: string) => ReceivedCall[];
  /** A token as the person gets it at sign-in. */
  signIn: (personId: string) => string;
  close: () => Promise<void>;
}

/** The installation that a signed header names. */
function installationOf(header = ''): { readonly id: string; readonly regions: readonly unknown[] } {
  try {
    const payload: unknown = JSON.parse(Buffer.from(header.split('.')[1] ?? '', 'base64url').toString());
    return { id: getText(payload, 'id') ?? 'unknown', regions: getField(payload, 'regions', 'list') ?? [] };
  } catch {
    return { id: 'unknown', regions: [] };
  }
}

const headersOf = (request: IncomingMessage): ReceivedCall['headers'] =>
  Object.fromEntries(Object.entries(request.headers).map(([key, value]) => [key, String(value)]));

/** Whose token the request carries; null for a request signed by its installation alone. */
function identify(call: ReceivedCall, { tokens, records }: Peer): Identity | null {
  const token = call.headers.authorization?.replace(/^Bearer /, '');
  if (!token && call.headers['x-orvik-signature']) return null;
  const cardId = token && readCardToken(token);
  if (cardId) return holderOf(cardId, call, records);
  const identity = token ? tokens.read(token, call.name === 'Accounts.refreshToken') : null;
  const account = identity && records.find('account', identity.accountId);
  if (!account || account.row.deletedAt) throw new ApiFailure(401, 'request_unauthorized');
  return identity;
}

export async function startBackend(options: BackendOptions = {}): Promise<Backend> {
  const records = new Records();
  const storage = keepInFile(records, options.world ?? buildWorld(), options.file);
  const peer: Peer = {
    records,
    tokens: new Tokens('orvik-stand-in'),
    codes: new OneTimeCodes(options.onCode ?? (() => undefined)),
    challenges: new Challenges(),
    links: new Seals('orvik-stand-in links'),
    sessions: new Seals('orvik-stand-in sessions'),
    versions: { latest: '6.4.0', minimum: '6.0.0' },
    push: (personId, message) => pusher(records, sockets)(personId, message),
  };
  const faults = new Faults();
  const idempotent = new IdempotentWork();
  const received: ReceivedCall[] = [];
  const handlers: Handlers = { ...HANDLERS, ...options.handlers };

  /** Lets the call meet its faults, and says which. */
  async function arrive(call: ReceivedCall, response: ServerResponse): Promise<Fault[]> {
    received.push(call);
    if (received.length > REMEMBERED_CALLS) received.shift();
    const met = faults.take(call.name);
    await meet(met, response);
    return met;
  }

  async function leave(
    result: unknown,
    met: readonly Fault[],
    request: IncomingMessage,
    response: ServerResponse,
  ): Promise<void> {
    // As it is now: what happens while the answer waits is not in it.
    const text = damaged(writeResult(result), met);
    await depart(met);
    sendResult(result, text, request, response);
  }

  async function answer(request: IncomingMessage, url: URL, response: ServerResponse): Promise<void> {
    const receivedAt = Date.now();
    const mapCall = findMapCall(url);
    if (mapCall) {
      const { name, fields } = mapCall;
      const met = await arrive({ name, fields, headers: headersOf(request) }, response);
      const special = options.handlers?.[name];
      const call = new Call(name, fields, [], 'unknown', receivedAt, null);
      return leave(special ? await special(call, peer) : mapCall.answer(), met, request, response);
    }
    const route = findRoute(request.method ?? 'GET', url.pathname);
    if (!route) throw new ApiFailure(404, 'request_not_found', `${request.method} ${url.pathname} is not a call`);
    const { name } = route;
    const body = await readBody(request);
    const fields = { ...body.fields, ...Object.fromEntries(url.searchParams), ...route.params };
    const headers = headersOf(request);
    const arrived: ReceivedCall = { name, fields, headers };
    const met = await arrive(arrived, response);
    const { id: installationId, regions } = installationOf(headers['x-orvik-install']);
    const call = new Call(name, fields, body.files, installationId, receivedAt, identify(arrived, peer), regions);
    const handler = handlers[name] ?? handlers[name.replace(/\.\w+$/, '')];
    if (!handler) throw new ApiFailure(501, 'request_server_error', `${name} is not built yet`);
    const work = async () => handler(call, peer);
    const key = headers['idempotency-key'];
    const asker = `${installationId} ${call.identity?.accountId}`;
    const result = key ? await idempotent.run(`${asker} ${name} ${key}`, JSON.stringify(fields), work) : await work();
    await leave(result, met, request, response);
  }

  async function handle(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = new URL(request.url ?? '/', 'http://backend');
    allowOtherOrigins(request, response);
    try {
      if (request.method === 'OPTIONS' || request.method === 'HEAD') response.writeHead(204).end();
      else if (url.pathname === '/control') {
        obey((await readBody(request)).fields, faults, sockets, peer);
        response.writeHead(204).end();
      } else if (await sendFile(url, peer, faults, request, response)) return;
      else if (!(await sendSite(url, peer, faults, request, response))) await answer(request, url, response);
    } catch (cause) {
      if (cause instanceof Dropped) request.socket.destroy();
      else if (cause instanceof Diverted) sendPortal(response);
      else sendFailure(cause, request, response);
    }
  }

  const server = createServer((request, response) => void handle(request, response));
  const sockets = new Sockets(server, faults);
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    server.listen(options.port ?? 0, '127.0.0.1', resolve);
  });

  return {
    ...peer,
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    faults,
    sockets,
    received: (name) => received.filter((call) => !name || call.name === name),
    signIn(personId) {
      const account = records.all('account').find(({ row }) => row.personId === personId);
      if (!account) throw new Error(`No account of person ${personId}`);
      return peer.tokens.issue({ personId, accountId: account.row.id });
    },
    close: () =>
      new Promise((resolve) => {
        storage.close();
        sockets.dropAll();
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
