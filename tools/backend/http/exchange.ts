/** How answers leave the backend. */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { SET_COOKIE_HEADER } from '@/platform/webData/played';
import { RowStream } from '../call';
import type { Row } from '../records';
import { ApiFailure } from './failure';
import { WORLD_ORIGIN } from './origin';

/** Lets the app's page, which another address serves, call and read everything it needs. */
export function allowOtherOrigins(request: IncomingMessage, response: ServerResponse): void {
  const { origin = '*', 'access-control-request-headers': asked = '*' } = request.headers;
  response.setHeader('Access-Control-Allow-Origin', origin);
  response.setHeader('Access-Control-Allow-Methods', 'GET, HEAD, POST, PUT, PATCH, DELETE');
  response.setHeader('Access-Control-Allow-Headers', asked);
  response.setHeader('Access-Control-Expose-Headers', `Date, Retry-After, x-amzn-requestid, ${SET_COOKIE_HEADER}`);
  response.setHeader('Access-Control-Max-Age', '600');
  response.setHeader('Cross-Origin-Resource-Policy', 'cross-origin');
}

/** Stored links name no address of ours; the caller gets the one it reached us by. */
export const withOwnAddress = (text: string, request: IncomingMessage): string =>
  text.replaceAll(WORLD_ORIGIN, `http://${request.headers.host}`);

/** What devices send back holds the links that they were given. */
export const withoutOwnAddress = (text: string, request: IncomingMessage): string =>
  text.replaceAll(`http://${request.headers.host}`, WORLD_ORIGIN);

/** A changed row is another object, and the same rows go to every device. */
const writtenRows = new WeakMap<Row, string>();

function lineOf(row: Row): string {
  const known = writtenRows.get(row);
  if (known !== undefined) return known;
  const line = `${JSON.stringify(row)}\n`;
  writtenRows.set(row, line);
  return line;
}

const lines = ({ rows, trailer }: RowStream): string =>
  `${rows.map(lineOf).join('')}${JSON.stringify({ ...trailer, objects: rows.length })}\n`;

export const writeResult = (result: unknown): string =>
  result instanceof RowStream ? lines(result) : JSON.stringify(result);

export function sendResult(result: unknown, text: string, request: IncomingMessage, response: ServerResponse): void {
  const type = result instanceof RowStream ? 'application/x-ndjson' : 'application/json';
  response.writeHead(200, { 'Content-Type': type });
  response.end(Buffer.from(withOwnAddress(text, request)));
}

export function sendFailure(cause: unknown, request: IncomingMessage, response: ServerResponse): void {
  const unexpected = cause instanceof Error ? cause.message : String(cause);
  const failure = cause instanceof ApiFailure ? cause : new ApiFailure(500, 'request_server_error', unexpected);
  const { status, code, message, details, sync } = failure;
  response.writeHead(status, { 'Content-Type': 'application/json' });
  response.end(withOwnAddress(JSON.stringify({ error: { code, message, details }, sync }), request));
}

/** As a Wi-Fi does to whoever has not signed in at its page yet. */
export const sendPortal = (response: ServerResponse): void =>
  void response
    .writeHead(200, { 'Content-Type': 'text/html; charset=utf-8', Date: new Date(0).toUTCString() })
    .end('<!doctype html><title>Welcome</title><form>Accept our terms</form>');
