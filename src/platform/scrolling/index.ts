import { useAnimatedScrollHandler as useSystemHandler } from 'react-native-reanimated';
import type { KeyboardDismissal, UseAnimatedScrollHandler } from './types';

export const useAnimatedScrollHandler: UseAnimatedScrollHandler = useSystemHandler;

export const KEYBOARD_DISMISSAL: KeyboardDismissal = 'on-drag';
