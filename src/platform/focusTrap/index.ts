import { useRef } from 'react';
import type { UseFocusAgain, UseFocusReturn, UseFocusTrap, UseScreenFocus } from './types';

/** A phone's screen reader keeps to what is not hidden from it. */
export const useFocusTrap: UseFocusTrap = () => useRef(null);

/** A phone's navigation keeps the screen reader's place on each screen by itself. */
export const useScreenFocus: UseScreenFocus = () => useRef(null);

/** A phone's screen reader finds the nearest thing by itself. */
export const useFocusReturn: UseFocusReturn = () => undefined;

/** Nor is a row of a list far from where the screen reader stands. */
export const useFocusAgain: UseFocusAgain = () => useRef(null);
