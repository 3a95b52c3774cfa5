import type { HasOwnWindows } from './types';

/** Here all of the app is one window. What plays a second one takes buttons out of the Tab key's way when it closes. */
export const HAS_OWN_WINDOWS: HasOwnWindows = false;
