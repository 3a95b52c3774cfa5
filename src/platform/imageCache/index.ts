import { Image } from 'expo-image';
import type { ImageCache } from './types';

export const imageCache: ImageCache = {
  prefetch: (url) => Image.prefetch(url).catch(() => false),
};
