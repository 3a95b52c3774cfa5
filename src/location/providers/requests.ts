/** What all kinds of providers need to ask a web service: one request, and the rule for trying again. */
import { delay } from '@/core/util/timing';
import { sendHttp } from '@/platform/http';
import { HttpFailure, type HttpReply, type HttpRequest } from '@/platform/http/types';

const LONGEST_WAIT_MS = 10_000;

/** A reply that is no success. */
export class HttpStatusError extends Error {
  constructor(readonly reply: HttpReply) {
    super(`HTTP ${reply.status}: ${reply.statusText}`);
  }
}

/** Fails on any reply but a success. */
export async function request(options: HttpRequest): Promise<HttpReply> {
  const reply = await sendHttp(options);
  if (reply.status < 200 || reply.status >= 300) throw new HttpStatusError(reply);
  return reply;
}

export const isTimeout = (failure: unknown): boolean => failure instanceof HttpFailure && failure.kind === 'timeout';

/**
 * Repeats a request up to so many tries in all, with waits of 1, 2, 4 … seconds between them, and
 * throws the last failure. One that `isFinal` would only come back.
 */
export async function tryRepeatedly<Reply>(
  tries: number,
  send: (attempt: number) => Promise<Reply>,
  isFinal: (failure: unknown) => boolean,
): Promise<Reply> {
  let failure: unknown;
  for (let attempt = 1; attempt <= tries; attempt += 1) {
    try {
      return await send(attempt);
    } catch (cause) {
      failure = cause;
      if (isFinal(cause)) break;
      if (attempt < tries) await delay(Math.min(1000 * 2 ** (attempt - 1), LONGEST_WAIT_MS));
    }
  }
  throw failure;
}

export type QueryValue = string | number | boolean | null | undefined;

export type Query = ReadonlyArray<readonly [name: string, value: QueryValue]>;

/** Pairs without a value are left out; a name may come twice. */
export function withQuery(url: string, pairs: Query): string {
  const given = pairs.flatMap(([name, value]) =>
    value === undefined || value === null ? [] : [[name, String(value)]],
  );
  if (given.length === 0) return url;
  return `${url}${url.includes('?') ? '&' : '?'}${new URLSearchParams(given)}`;
}

/** A path of a service, by the usual rules for links. */
export const resolveUrl = (baseUrl: string, path: string, query: Readonly<Record<string, QueryValue>> = {}): string =>
  withQuery(new URL(path, baseUrl).href, Object.entries(query));
