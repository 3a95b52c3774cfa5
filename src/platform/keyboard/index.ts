import { Keyboard } from 'react-native';
import type { IsWriting, KeyboardDismissal } from './types';

export const KEYBOARD_DISMISSAL: KeyboardDismissal = 'on-drag';

export const isWriting: IsWriting = () => Keyboard.isVisible();
