import { readAddress } from '../files/index.web';
import { isOffline, network } from '../network/index.web';
import { createSendHttp, type HttpDifferences } from './exchange';
import type { HttpForm } from './types';

async function toForm({ fields }: HttpForm): Promise<FormData> {
  const form = new FormData();
  for (const [name, value] of fields) {
    if (typeof value === 'string') form.append(name, value);
    else form.append(name, new Blob([await readAddress(value.uri)], { type: value.type }), value.name);
  }
  return form;
}

const FOUND = 302;

const compress = (text: string): Promise<ArrayBuffer> =>
  new Response(new Blob([text]).stream().pipeThrough(new CompressionStream('gzip'))).arrayBuffer();

const exchange: HttpDifferences['exchange'] = async (request, signal) => {
  const { url, method, headers: sent, body: given, follows } = request;
  const isCompressed = typeof given === 'string' && sent['Content-Encoding'] === 'gzip';
  const body = isCompressed ? await compress(given) : given;
  const redirect = follows ? 'follow' : 'manual';
  const response = await fetch(url, { method, headers: sent, body, signal, cache: 'no-store', redirect });
  const headers: Record<string, string> = {};
  response.headers.forEach((value, name) => {
    headers[name.toLowerCase()] = value;
  });
  // A browser says no more than that.
  const status = response.type === 'opaqueredirect' ? FOUND : response.status;
  return { status, statusText: response.statusText, headers, text: await response.text() };
};

export const sendHttp = createSendHttp({
  exchange,
  toForm,
  isOffline: async () => isOffline(),
  watchLoss: (onLoss) =>
    network.watch(({ isConnected }) => {
      if (!isConnected) onLoss();
    }),
});
