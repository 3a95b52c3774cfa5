import {
  ImpactFeedbackStyle,
  impactAsync,
  NotificationFeedbackType,
  notificationAsync,
  selectionAsync,
} from 'expo-haptics';
import { Vibration } from 'react-native';
import type { HapticPattern, PlayHaptic } from './types';

const PATTERNS: Record<HapticPattern, () => Promise<void>> = {
  selection: selectionAsync,
  impactLight: () => impactAsync(ImpactFeedbackStyle.Light),
  impactMedium: () => impactAsync(ImpactFeedbackStyle.Medium),
  impactHeavy: () => impactAsync(ImpactFeedbackStyle.Heavy),
  notificationSuccess: () => notificationAsync(NotificationFeedbackType.Success),
  notificationWarning: () => notificationAsync(NotificationFeedbackType.Warning),
  notificationError: () => notificationAsync(NotificationFeedbackType.Error),
  call: async () => Vibration.vibrate([500, 500, 1000]),
};

/** A phone that cannot vibrate stays still; nobody waits for a haptic. */
export const playHaptic: PlayHaptic = (pattern) => void PATTERNS[pattern]().catch(() => undefined);
