import type { HttpDifferences } from './exchange';

function readHeaders(lines: string | null): Record<string, string> {
  const pairs = (lines ?? '').split('\r\n').flatMap((line) => {
    const colon = line.indexOf(':');
    return colon > 0 ? [[line.slice(0, colon).toLowerCase(), line.slice(colon + 1).trim()]] : [];
  });
  return Object.fromEntries(pairs);
}

/**
 * The phone's exchange, over the older of its two ways. Its `fetch` takes half a reply for a
 * whole one when the connection breaks, and no file by its address. The system compresses a text by
 * its header; of bytes it would drop the header on Android, and compress them again on iOS. Nobody can keep it from
 * following a server to another one: there iOS sends no headers, and on Android the module "own-headers" takes out
 * what is personal.
 */
export const exchangeByXhr: HttpDifferences['exchange'] = ({ method, url, headers, body }, signal) =>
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
    for (const [name, value] of Object.entries({ 'Cache-Control': 'no-store', ...headers })) {
      request.setRequestHeader(name, value);
    }
    request.send(body);
  });
