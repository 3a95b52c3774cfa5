import type { RefObject } from 'react';
import type { View } from 'react-native';

/**
 * Holds the keyboard's focus inside a view while it is active, and gives it back afterwards to
 * whoever had it. In a browser the view is called by its heading, as `nameFor` words it. Returns the reference for the view.
 */
export type UseFocusTrap = (isActive: boolean, nameFor?: (heading: string) => string) => RefObject<View | null>;

/**
 * For a screen that stays while others cover it: the focus that was in it is there again when it
 * comes back to the front, and a new screen begins where it begins. In a browser it and the page are called as its
 * heading. Returns the reference for its view.
 */
export type UseScreenFocus = (isInFront: boolean) => RefObject<View | null>;

/** For what comes up in a screen and takes the focus: when it goes, whoever had the focus before has it again. */
export type UseFocusReturn = () => void;

/**
 * For what was opened from a list that is drawn anew when people come back: it has the focus again, not the list.
 * Returns the reference for its view.
 */
export type UseFocusAgain = (wasOpened: boolean) => RefObject<View | null>;
