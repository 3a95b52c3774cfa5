import { Image } from 'expo-image';
import { addressOf } from '../address';
import { sendHttp } from '../http';
import { openKeyValueStore } from '../keyValue';
import { ASK_TIMEOUT_MS, createImageCache, ONE_BYTE } from './cache';

export const imageCache = createImageCache({
  clear: async () => {
    await Promise.all([Image.clearMemoryCache(), Image.clearDiskCache()]);
  },
  load: (link, headers) => Image.prefetch(link, { headers: { ...headers } }).catch(() => false),
  ask: async (url, headers) =>
    sendHttp({
      method: 'GET',
      url: addressOf(url),
      headers: { ...headers, ...ONE_BYTE },
      timeout: ASK_TIMEOUT_MS,
    }).catch(() => undefined),
  store: openKeyValueStore('image-versions'),
});
