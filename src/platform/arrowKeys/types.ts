import type { RefObject } from 'react';
import type { View } from 'react-native';

/**
 * For a list of choices with a search field beside it in the same dialog. People with a keyboard begin in
 * the field; the list is one stop, in which the arrows lead from row to row, and letters go to the field
 * from anywhere. Returns the reference for the list's view.
 */
export type UseChoiceKeys = () => RefObject<View | null>;

/** Lets the arrows lead from one control to the next in a row of them. Returns the reference for the row's view. */
export type UseRowKeys = () => RefObject<View | null>;
