import type { RevealFocus } from './types';

/** Phones keep the focus of keys and screen readers in sight themselves. */
export const revealFocus: RevealFocus = () => undefined;
