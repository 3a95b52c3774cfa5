import type { OwnColors } from './types';

/** No phone replaces an app's colours one by one. */
export const ownColors: OwnColors = {};
