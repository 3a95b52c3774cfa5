/** Loads card pictures before they are drawn, each once while the app runs. */
import { imageCache } from '@/platform/imageCache';
import type { CardRenderData } from './types';

const requested = new Set<string>();
let background: Promise<unknown> = Promise.resolve();

async function load(uri: string): Promise<void> {
  // Without a network there is nothing to remember: the next request may do better.
  if (!(await imageCache.prefetch(uri))) requested.delete(uri);
}

/** With high priority at once; else one after the other, so that what is being looked at comes first. */
export function preloadCardImages(uris: ReadonlyArray<string | null | undefined>, priority: 'high' | 'normal'): void {
  for (const uri of uris) {
    if (!uri || requested.has(uri)) continue;
    requested.add(uri);
    if (priority === 'high') void load(uri);
    else background = background.then(() => load(uri));
  }
}

export function preloadCard({ image }: Pick<CardRenderData, 'image'>): void {
  preloadCardImages([image.source?.uri, image.preview?.uri], 'high');
}

/** For when the picture cache was emptied. */
export function resetPreloadState(): void {
  requested.clear();
}
