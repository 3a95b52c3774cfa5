import { useRef } from 'react';
import type { UseFocusTrap, UseScreenFocus } from './types';

/** A phone's screen reader keeps to what is not hidden from it. */
export const useFocusTrap: UseFocusTrap = () => useRef(null);

/** The phone's own stack does so. */
export const useScreenFocus: UseScreenFocus = () => useRef(null);
