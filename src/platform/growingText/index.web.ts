import { useLayoutEffect } from 'react';
import type { TextStyle } from 'react-native';
import { inBrowser } from '../host';
import type { UseGrowingText } from './types';

const FITTING: TextStyle & { fieldSizing: string } = { fieldSizing: 'content' };

/** Safari learnt it in version 26.2. */
const isMeasured = inBrowser && !CSS.supports('field-sizing', 'content');

export const useGrowingText: UseGrowingText = (entry, isGrowing) => {
  useLayoutEffect(() => {
    const field = entry.current as unknown as HTMLTextAreaElement | null;
    if (!isMeasured || !isGrowing || !field) return;
    field.style.height = '0';
    field.style.height = `${field.scrollHeight}px`;
  });
  return isGrowing ? FITTING : undefined;
};
