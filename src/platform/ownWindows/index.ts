import type { HasOwnWindows } from './types';

export const HAS_OWN_WINDOWS: HasOwnWindows = true;
