import { inBrowser } from '../host';
import { openKeyValueStore } from '../keyValue/index.web';
import { onReset } from '../standIns/resets';
import { ASK_TIMEOUT_MS, createImageCache, ONE_BYTE } from './cache';
import type { LinkAnswer } from './versions';

const prefetchedImages: string[] = [];
/** What tests let servers say of single links; all others are out of reach. */
const answers = new Map<string, LinkAnswer>();

async function askServer(url: string, headers?: Readonly<Record<string, string>>): Promise<LinkAnswer> {
  const signal = AbortSignal.timeout(ASK_TIMEOUT_MS);
  const response = await fetch(url, { headers: { ...headers, ...ONE_BYTE }, cache: 'no-store', signal });
  void response.body?.cancel();
  return { status: response.status, headers: Object.fromEntries(response.headers) };
}

export const imageCache = createImageCache({
  // A browser keeps its pictures itself.
  clear: async () => {
    prefetchedImages.length = 0;
  },
  ask: (url, headers) =>
    inBrowser ? askServer(url, headers).catch(() => undefined) : Promise.resolve(answers.get(url)),
  store: openKeyValueStore('image-versions'),
  load(link) {
    // Without the mark of the version, which is another at each run.
    prefetchedImages.push(link.replace(/#.*$/, ''));
    if (!inBrowser) return Promise.resolve(true);
    return new Promise((resolve) => {
      const image = new window.Image();
      image.onload = () => resolve(true);
      image.onerror = () => resolve(false);
      image.src = link;
    });
  },
});

export const imageCacheControls = {
  prefetchedImages: prefetchedImages as readonly string[],
  answerImageLink(url: string, answer: LinkAnswer): void {
    answers.set(url, answer);
  },
};

onReset(() => {
  prefetchedImages.length = 0;
  answers.clear();
});
