import type { KeyboardDismissal } from './types';

export const KEYBOARD_DISMISSAL: KeyboardDismissal = 'on-drag';
