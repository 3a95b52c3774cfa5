import type { IsWriting, KeyboardDismissal } from './types';

/** A browser scrolls by itself to the field that was tapped, which must not take the keyboard away again. */
export const KEYBOARD_DISMISSAL: KeyboardDismissal = 'none';

/** Browsers don't tell of their keyboard; it is there for as long as a text field has the focus. */
export const isWriting: IsWriting = () =>
  typeof document !== 'undefined' && document.activeElement?.matches(':read-write') === true;
