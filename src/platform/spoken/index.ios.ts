import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';
import type { UseSpoken } from './types';

export const useSpoken: UseSpoken = (words) => {
  useEffect(() => {
    if (words) AccessibilityInfo.announceForAccessibilityWithOptions(words, { queue: true });
  }, [words]);
};
