import { useEffect, useRef } from 'react';
import { AccessibilityInfo } from 'react-native';
import type { UseSpoken } from './types';

const say = (words: string) => AccessibilityInfo.announceForAccessibilityWithOptions(words, { queue: true });

export const useSpoken: UseSpoken = (words) => {
  useEffect(() => {
    if (words) say(words);
  }, [words]);
};

export const useSpokenChange: UseSpoken = (words) => {
  const last = useRef(words);
  useEffect(() => {
    if (words && words !== last.current) say(words);
    last.current = words;
  }, [words]);
};
