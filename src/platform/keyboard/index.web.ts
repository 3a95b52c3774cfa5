import type { KeyboardDismissal } from './types';

/** A browser scrolls by itself to the field that was tapped, which must not take the keyboard away again. */
export const KEYBOARD_DISMISSAL: KeyboardDismissal = 'none';
