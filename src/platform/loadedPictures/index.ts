import type { HasLoadedPictures } from './types';

/** A phone tells of a picture that it has shown before within a frame. */
export const hasLoadedPictures: HasLoadedPictures = () => false;
