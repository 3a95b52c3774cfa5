/** Copies for the log without secrets and personal data. Warnings about failed calls are kept. */
import { isObject } from '@/core/util/objects';

const MASK = '***';
const MAX_DEPTH = 4;

const SECRET_KEYS: ReadonlySet<string> = new Set([
  'token',
  'refreshToken',
  'accessToken',
  'idToken',
  'openId',
  'Logins',
  'password',
  'secret',
  'credentials',
  'apiKey',
  // Whoever has these can pay, or go on with somebody's payment.
  'clientSecret',
  'client_secret',
  'paymentMethodId',
  'customerId',
  'paymentData',
  'cardInfo',
  'Authorization',
  'authorization',
  'x-access-token',
  'x-orvik-install',
  'x-orvik-location',
  'x-orvik-card',
  'x-orvik-signature',
]);

/** A caller's own may be the credentials of their target, under whatever name that wants. */
const OPEN_HEADERS: ReadonlySet<string> = new Set([
  'Content-Type',
  'Date',
  'Idempotency-Key',
  'Origin',
  'x-amzn-trace-id',
  'x-orvik-tenant',
]);

export const redactHeaders = (headers: Readonly<Record<string, string>> = {}): Record<string, string> =>
  Object.fromEntries(Object.entries(headers).map(([name, value]) => [name, OPEN_HEADERS.has(name) ? value : MASK]));

function redactForLog(value: unknown, depth = 0): unknown {
  if (typeof value === 'string') return redactUrl(value);
  if (typeof value !== 'object' || value === null) return value;
  if (depth > MAX_DEPTH) return MASK;
  if (Array.isArray(value)) return value.map((element) => redactForLog(element, depth + 1));
  // A form, whose parts hold what its sender likes.
  if (!isObject(value)) return MASK;
  return Object.fromEntries(
    Object.entries(value).map(([key, member]) => [key, SECRET_KEYS.has(key) ? MASK : redactForLog(member, depth + 1)]),
  );
}

/** A text can hold anything, so only its length is told. */
export const redactBody = (body: unknown): unknown =>
  typeof body === 'string' ? `[${body.length} characters]` : redactForLog(body);

/** Fields of a call travel in the query, too. */
export const redactUrl = (url: string): string =>
  url.replace(/([?&])([^=&#?]+)=[^&#]*/g, (pair, mark: string, name: string) =>
    SECRET_KEYS.has(name) ? `${mark}${name}=${MASK}` : pair,
  );
