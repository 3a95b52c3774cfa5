import NetInfo from '@react-native-community/netinfo';
import { files } from '../files';
import { createSendHttp } from './exchange';
import type { HttpForm } from './types';
import { exchangeByXhr } from './xhr';

/** The phone's form takes a file by its address and streams it from there; the types are the browser's. */
async function toForm({ fields }: HttpForm): Promise<FormData> {
  const form = new FormData();
  for (const [name, value] of fields) {
    const part = typeof value === 'string' ? value : { ...value, uri: files.toUri(value.uri) };
    form.append(name, part as unknown as Blob);
  }
  return form;
}

export const sendHttp = createSendHttp({
  exchange: exchangeByXhr,
  toForm,
  isOffline: async () => (await NetInfo.fetch()).isConnected === false,
});
