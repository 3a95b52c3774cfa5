import type { RefObject } from 'react';
import type { View } from 'react-native';

/**
 * Holds the keyboard's focus inside a view while it is active, and gives it back afterwards to
 * whoever had it. Returns the reference for the view.
 */
export type UseFocusTrap = (isActive: boolean) => RefObject<View | null>;
