/** How a scroll view lets the keyboard go while the person drags it. */
export type KeyboardDismissal = 'on-drag' | 'none';
