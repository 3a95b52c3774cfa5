import { type Address, isPrivate, readAddress } from '../address';
import type { HttpDifferences } from './exchange';
import type { HttpReply } from './types';

type Exchange = HttpDifferences['exchange'];

const MOST_STEPS = 5;
const LEADS_ON: ReadonlySet<number> = new Set([301, 302, 303, 307, 308]);

function readHeaders(lines: string | null): Record<string, string> {
  const pairs = (lines ?? '').split('\r\n').flatMap((line) => {
    const colon = line.indexOf(':');
    return colon > 0 ? [[line.slice(0, colon).toLowerCase(), line.slice(colon + 1).trim()]] : [];
  });
  return Object.fromEntries(pairs);
}

const send = ({ method, url, headers, body }: Parameters<Exchange>[0], signal: AbortSignal): Promise<HttpReply> =>
  new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    const cancel = () => request.abort();
    const fail = (message: string) => reject(new Error(message));
    request.onload = () => {
      const { status, statusText = '', responseText: text } = request;
      resolve({ status, statusText, headers: readHeaders(request.getAllResponseHeaders()), text });
    };
    // The system's reason stands where the reply would.
    request.onerror = () => fail(request.responseText || 'The connection failed');
    request.onabort = () => fail('The request was cancelled');
    request.onloadend = () => signal.removeEventListener('abort', cancel);
    if (signal.aborted) return fail('The request was cancelled');
    signal.addEventListener('abort', cancel);
    request.open(method, url);
    // Else the cookies that brands' pages have set would go along.
    request.withCredentials = false;
    // By this the module "no-redirects" knows on iPhones what is sent here.
    for (const [name, value] of Object.entries({ ...headers, 'Cache-Control': 'no-store' })) {
      request.setRequestHeader(name, value);
    }
    request.send(body);
  });

/** Nobody on the web leads into somebody's home, and no other address than a web one is a place to ask. */
function nextOf({ status, headers: { location } }: HttpReply, from: Address): Address | undefined {
  if (!LEADS_ON.has(status) || !location || !URL.canParse(location, from)) return undefined;
  const next = readAddress(new URL(location, from).href);
  return next && /^https?:/.test(next) && (!isPrivate(next) || isPrivate(from)) ? next : undefined;
}

/**
 * The phone's exchange, over the older of its two ways. Its `fetch` takes half a reply for a
 * whole one when the connection breaks, and no file by its address. The system compresses a text by
 * its header; of bytes it would drop the header on Android, and compress them again on iOS.
 *
 * The system would follow a server to another one by itself, with the body and on Android with the headers. The module
 * "no-redirects" keeps it from that: where somebody may follow, the address is read here like any other.
 */
export const exchangeByXhr: Exchange = async (request, signal) => {
  let reply = await send(request, signal);
  let { url, headers } = request;
  for (let step = 0; request.follows && step < MOST_STEPS; step += 1) {
    const next = nextOf(reply, url);
    if (!next) break;
    // They are for the server that was asked.
    if (new URL(next).origin !== new URL(url).origin) headers = {};
    url = next;
    reply = await send({ ...request, url, headers }, signal);
  }
  return reply;
};
