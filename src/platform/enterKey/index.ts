import { useRef } from 'react';
import type { UseEnterKey } from './types';

/** Phones have accessibility actions for it. */
export const useEnterKey: UseEnterKey = () => useRef(null);
