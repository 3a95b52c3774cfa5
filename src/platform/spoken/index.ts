import { AccessibilityInfo } from 'react-native';
import type { Speak, UseSpoken } from './types';

export const useSpoken: UseSpoken = () => undefined;

export const speak: Speak = (words) => AccessibilityInfo.announceForAccessibility(words);
