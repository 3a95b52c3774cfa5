/**
 * A sheet that is half open reaches beyond the screen. Keys can lead there, and a browser then moves what lies
 * around the element until it is seen, which tears the sheet from its place. Called with each focus inside the
 * sheet; `open` has to bring up the whole of it.
 */
export type RevealFocus = (event: unknown, open: () => void) => void;
