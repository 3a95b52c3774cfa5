import type { HasLoadedPictures, PreloadPicture } from './types';

/** A phone tells of a picture that it has shown before within a frame. */
export const hasLoadedPictures: HasLoadedPictures = () => false;

/** A phone keeps them by itself, and doesn't tell which. */
export const preloadPicture: PreloadPicture = () => () => false;
