import type { UnderLayers } from './types';

/** Here all of the app is one window, in which the layers lie above whatever the stack shows. */
export const underLayers: UnderLayers = (options) => options;
