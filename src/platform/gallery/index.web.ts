/** A browser saves a file among its downloads. */
import { readAddress } from '../files/index.web';
import { inBrowser } from '../host';
import { onReset } from '../standIns/resets';
import type { Gallery } from './types';

const saved: string[] = [];
let isAllowed = true;

export const gallery: Gallery = {
  async save(uri) {
    if (!isAllowed) return false;
    saved.push(uri);
    if (inBrowser) {
      const href = URL.createObjectURL(await readAddress(uri));
      Object.assign(document.createElement('a'), { href, download: uri.slice(uri.lastIndexOf('/') + 1) }).click();
      URL.revokeObjectURL(href);
    }
    return true;
  },
};

export const galleryControls = {
  savedPictures: saved as readonly string[],
  allowGallery(allowed: boolean): void {
    isAllowed = allowed;
  },
};

onReset(() => {
  saved.length = 0;
  isAllowed = true;
});
