/** Loads pictures before they are shown, the urgent ones first. */
import { imageCache } from '@/platform/imageCache';
import type { CacheProfile } from '@/platform/imageCache/types';
import type { ImageLink } from './imageSource';

interface PreloadedImage {
  readonly source: Pick<ImageLink, 'headers'> & { readonly uri: string };
  readonly cacheProfile?: CacheProfile;
  readonly priority?: 'low' | 'normal' | 'high';
}

const TURNS = { high: 0, normal: 1, low: 2 };

/** Returns at once; a picture that fails is loaded again when it is shown. */
export function preloadImages(images: readonly PreloadedImage[]): void {
  const turnOf = ({ priority = 'normal' }: PreloadedImage) => TURNS[priority];
  for (const { source, cacheProfile } of [...images].sort((one, other) => turnOf(one) - turnOf(other))) {
    void imageCache.prefetch(source.uri, { headers: source.headers, profile: cacheProfile });
  }
}
