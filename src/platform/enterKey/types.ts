import type { RefObject } from 'react';
import type { View } from 'react-native';

/**
 * For a control that fingers do something else with than tap it: whoever has only keys, or a screen reader,
 * presses it. Does nothing without `onPress`. Returns the reference for the control's view.
 */
export type UseEnterKey = (onPress: (() => void) | undefined) => RefObject<View | null>;
