import { useRef } from 'react';
import type { UseChoiceKeys, UseRowKeys } from './types';

/** A phone's own focus follows the arrows of a keyboard everywhere. */
export const useChoiceKeys: UseChoiceKeys = () => useRef(null);
export const useRowKeys: UseRowKeys = () => useRef(null);
