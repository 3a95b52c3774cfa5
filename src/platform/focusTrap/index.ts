import { useRef } from 'react';
import type { UseFocusTrap } from './types';

/** A phone's screen reader keeps to what is not hidden from it. */
export const useFocusTrap: UseFocusTrap = () => useRef(null);
