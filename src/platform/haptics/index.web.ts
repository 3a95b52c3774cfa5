import { inBrowser } from '../host';
import { onReset } from '../standIns/resets';
import type { HapticPattern, PlayHaptic } from './types';

/** Milliseconds of vibration and rest. */
const PATTERNS: Record<HapticPattern, number[]> = {
  selection: [5],
  impactLight: [10],
  impactMedium: [20],
  impactHeavy: [35],
  notificationSuccess: [15, 60, 25],
  notificationWarning: [25, 60, 15],
  notificationError: [25, 50, 25, 50, 35],
  call: [0, 500, 500],
};

const playedHaptics: HapticPattern[] = [];

export const playHaptic: PlayHaptic = (pattern) => {
  playedHaptics.push(pattern);
  if (inBrowser) navigator.vibrate?.(PATTERNS[pattern]);
};

export const hapticControls = {
  playedHaptics: playedHaptics as readonly HapticPattern[],
};

onReset(() => {
  playedHaptics.length = 0;
});
