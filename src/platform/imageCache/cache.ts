import type { KeyValueStore } from '../keyValue/types';
import type { ImageCache, ImageRequest } from './types';
import { type AskLink, createVersions } from './versions';

interface ImageCacheDifferences {
  /** Loads into the cache. False when it fails. */
  load(link: string, headers?: ImageRequest['headers']): Promise<boolean>;
  ask: AskLink;
  store: KeyValueStore;
  clear: ImageCache['clear'];
}

/** One byte is enough to learn what stands under a link; links that are signed for reading refuse HEAD. */
export const ONE_BYTE = { Range: 'bytes=0-0' };
export const ASK_TIMEOUT_MS = 10_000;

export function createImageCache({ load, ask, store, clear }: ImageCacheDifferences): ImageCache {
  const versions = createVersions(ask, store);
  const linkOf: ImageCache['linkOf'] = (url, profile) => (profile === 'web' ? versions.linkOf(url) : url);
  return {
    clear,
    linkOf,
    refresh: versions.refresh,
    watchLinks: versions.watch,
    readStatus: async (url, headers) => (await ask(url, headers))?.status,
    async prefetch(url, { headers, profile = 'immutable' } = {}) {
      // What people took themselves lies on the phone already, and a copy of it would only have to be deleted, too.
      if (url.startsWith('file:')) return true;
      if (profile === 'web') await versions.refresh(url, headers);
      return load(linkOf(url, profile), headers);
    },
  };
}
