import { useEffect, useRef } from 'react';
import { AccessibilityInfo } from 'react-native';
import type { Speak, UseSpoken } from './types';

export const speak: Speak = (words) => AccessibilityInfo.announceForAccessibilityWithOptions(words, { queue: true });

export const useSpoken: UseSpoken = (words, onlyChanges = false) => {
  const last = useRef(onlyChanges ? words : null);
  useEffect(() => {
    if (words && words !== last.current) speak(words);
    last.current = words;
  }, [words]);
};
