import { inBrowser } from '../host';
import { onReset } from '../standIns/resets';
import type { ImageCache } from './types';

const prefetchedImages: string[] = [];

export const imageCache: ImageCache = {
  prefetch: (url) => {
    prefetchedImages.push(url);
    if (!inBrowser) return Promise.resolve(true);
    return new Promise((resolve) => {
      const image = new window.Image();
      image.onload = () => resolve(true);
      image.onerror = () => resolve(false);
      image.src = url;
    });
  },
};

export const imageCacheControls = {
  prefetchedImages: prefetchedImages as readonly string[],
};

onReset(() => {
  prefetchedImages.length = 0;
});
