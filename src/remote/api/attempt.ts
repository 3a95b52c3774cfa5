/** One exchange with a server: the body out, compressed when it is long, and the reply read. */

import type { TransportFailure } from '@/core/errors/appError';
import { messageOf } from '@/core/errors/caught';
import { getLogLevel, logger } from '@/core/log/logger';
import { isObject, type PlainObject } from '@/core/util/objects';
import { toDisplayString } from '@/core/util/text';
import type { Address } from '@/platform/address';
import { sendHttp } from '@/platform/http';
import { HttpFailure, type HttpRequest, MultipartForm } from '@/platform/http/types';
import { redactBody, redactHeaders, redactUrl } from './request/redact';
import type { RemoteRequest, Reply } from './types';

const DEFAULT_TIMEOUT_MS = 20_000;
const COMPRESS_ABOVE_CHARACTERS = 1024;

const log = logger('HttpClient');

/** A reply whose status says that the request failed. */
export class ReplyError extends Error implements TransportFailure {
  readonly code = 'ERR_BAD_RESPONSE';
  constructor(readonly response: Reply) {
    super(`Request failed with status ${response.status}`);
  }
}

const isCount = (value: unknown): value is PlainObject => isObject(value) && typeof value.objects === 'number';
const isTrailer = (value: unknown): value is PlainObject => isCount(value) || (isObject(value) && 'syncUntil' in value);

/** A text of JSON lines, of which the last may tell how far they reach; any other text stays one. */
export function parseNDJSON(text: string): unknown {
  const lines = text.split('\n').filter((line) => line.trim());
  if (lines.length === 0) return null;
  try {
    const values: unknown[] = lines.map((line) => JSON.parse(line));
    const last = values.at(-1);
    if (values.length === 1 && !isCount(last)) return last;
    if (!isTrailer(last)) return { objects: values, syncUntil: 0, partial: false };
    return { objects: values.slice(0, -1), syncUntil: last.syncUntil || 0, partial: last.partial || false };
  } catch {
    return text;
  }
}

const isStream = ({ 'content-type': type = '' }: Reply['headers']): boolean => type.includes('ndjson');

/** Half of an answer: what it said of the work is lost, and whoever can ask again does. */
function requireWhole({ data, headers }: Reply, text: string): void {
  const isUnread = text !== '' && data === text;
  if (isUnread && headers['content-type']?.includes('application/json')) {
    throw new HttpFailure('unreachable', 'The reply broke off');
  }
}

/** The last line of a stream tells how far it reaches. Without it rows are missing that nobody would ask for again. */
function requireTrailer(text: string): void {
  const lastLine = text.trimEnd().split('\n').at(-1) ?? '';
  if (!isTrailer(parseNDJSON(lastLine))) throw new HttpFailure('unreachable', 'The reply broke off');
}

function readBody(text: string, headers: Reply['headers']): unknown {
  // Else a long reply would be read for nothing until its second line fails.
  if (isStream(headers)) return parseNDJSON(text);
  try {
    return JSON.parse(text);
  } catch {
    return parseNDJSON(text);
  }
}

const toForm = (fields: PlainObject): MultipartForm =>
  new MultipartForm(Object.entries(fields).map(([name, value]) => [name, toDisplayString(value)]));

type Payload = Pick<HttpRequest, 'body' | 'headers'>;

function payloadOf({ method, body, formData, options, headers }: RemoteRequest): Payload {
  // The platform sends none with these.
  if (method === 'GET' || method === 'HEAD') return { headers };
  if (body instanceof MultipartForm) return { headers, body };
  if (formData && isObject(body)) return { headers, body: toForm(body) };
  const text = typeof body === 'string' ? body : (JSON.stringify(body ?? undefined) ?? '');
  const isLong = options?.zip !== false && text.length > COMPRESS_ABOVE_CHARACTERS;
  return { headers: { ...headers, ...(isLong && { 'Content-Encoding': 'gzip' }) }, body: text };
}

function logRequest({ method, body, headers = {} }: RemoteRequest, url: string, timeout: number): void {
  // The masked copy is work that only a developer's output is worth.
  if (getLogLevel() !== 'debug') return;
  log.debug('📤 http.request', {
    method: method.toUpperCase(),
    url: redactUrl(url),
    auth: headers.Authorization ? '***' : 'none',
    contentType: headers['Content-Type'],
    'x-orvik-tenant': headers['x-orvik-tenant'],
    body: redactBody(body),
    timeout,
  });
}

function logFailure(cause: unknown, request: RemoteRequest, url: string): void {
  const { status, data, headers } = cause instanceof ReplyError ? cause.response : {};
  log.warn('http.response.error', {
    status,
    url: redactUrl(url),
    data: redactBody(data),
    message: messageOf(cause),
    requestId: headers?.['x-amzn-requestid'],
    requestHeaders: redactHeaders(request.headers),
  });
}

interface ExchangeOptions {
  readonly signal?: AbortSignal;
  /** For nobody but whoever was called. */
  readonly isPersonal?: boolean;
  /** One of our own servers, which end their streams as agreed. Others end theirs as they like. */
  readonly isOwn: boolean;
}

/** Fails with the platform's failure when no reply came, else with a `ReplyError` for a bad status. */
export async function exchange(
  request: RemoteRequest,
  url: Address,
  { signal, isOwn, isPersonal = isOwn }: ExchangeOptions,
): Promise<Reply> {
  const { method, timeout = DEFAULT_TIMEOUT_MS } = request;
  logRequest(request, url, timeout);
  try {
    const { status, headers, text } = await sendHttp({
      method,
      url,
      timeout,
      signal,
      isPersonal,
      ...payloadOf(request),
    });
    // As a Wi-Fi does that wants a sign-in first: nothing of the call was done.
    if (isOwn && status >= 300 && status < 400) throw new HttpFailure('unreachable', 'The server leads elsewhere');
    const reply: Reply = { status, headers, data: readBody(text, headers) };
    if (status < 200 || status > 299) throw new ReplyError(reply);
    if (isOwn) requireWhole(reply, text);
    if (isOwn && isStream(headers)) requireTrailer(text);
    if (getLogLevel() === 'debug') {
      log.debug('🟢 http.response.success', { status, url: redactUrl(url), data: redactBody(reply.data) });
    }
    return reply;
  } catch (cause) {
    logFailure(cause, request, url);
    throw cause;
  }
}
