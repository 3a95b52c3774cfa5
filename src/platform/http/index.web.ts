import { readAddress } from '../files/index.web';
import { isOffline, network } from '../network/index.web';
import { createSendHttp } from './exchange';
import type { HttpForm } from './types';

async function toForm({ fields }: HttpForm): Promise<FormData> {
  const form = new FormData();
  for (const [name, value] of fields) {
    if (typeof value === 'string') form.append(name, value);
    else form.append(name, new Blob([await readAddress(value.uri)], { type: value.type }), value.name);
  }
  return form;
}

export const sendHttp = createSendHttp({
  toForm,
  isOffline: async () => isOffline(),
  uncached: { cache: 'no-store' },
  watchLoss: (onLoss) =>
    network.watch(({ isConnected }) => {
      if (!isConnected) onLoss();
    }),
});
