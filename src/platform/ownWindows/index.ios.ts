import type { HasOwnWindows } from './types';

/** A second window would not come up on an iPhone that shows one already, and there the app's layer covers everything. */
export const HAS_OWN_WINDOWS: HasOwnWindows = false;
