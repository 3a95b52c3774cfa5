/** How a scroll view lets the keyboard go while the person drags it. */
export type KeyboardDismissal = 'on-drag' | 'none';

/** Whether the person is writing something at this moment. */
export type IsWriting = () => boolean;
