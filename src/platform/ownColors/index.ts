import type { Edge, OwnColors, UseForcedGround } from './types';

/** No phone replaces an app's colours one by one. */
export const ownColors: OwnColors = {};
export const edge: Edge = {};
export const useForcedGround: UseForcedGround = () => null;
