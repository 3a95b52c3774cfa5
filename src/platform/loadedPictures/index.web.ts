import { inBrowser } from '../host';
import type { HasLoadedPictures, PreloadPicture } from './types';

/** A busy browser tells of a picture late, even when it has just taken it from its memory. */
export const hasLoadedPictures: HasLoadedPictures = (view) => {
  const pictures = inBrowser && view instanceof HTMLElement ? [...view.querySelectorAll('img')] : [];
  return pictures.length > 0 && pictures.every(({ complete }) => complete);
};

export const preloadPicture: PreloadPicture = (link) => {
  if (!inBrowser) return () => false;
  const picture = new window.Image();
  picture.src = link;
  return () => picture.complete;
};
