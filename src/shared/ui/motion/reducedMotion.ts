/**
 * Whether the person wants less motion, as it is set now; the animation library only knows what was
 * set when the app started.
 */
import { AccessibilityInfo } from 'react-native';

let isReduced = false;

export const isMotionReduced = (): boolean => isReduced;

/** Keeps the answer up to date until the returned function is called. */
export function followReducedMotion(): () => void {
  const keep = (value: boolean): void => {
    isReduced = value;
  };
  const subscription = AccessibilityInfo.addEventListener('reduceMotionChanged', keep);
  // A phone that can't tell moves as usual.
  AccessibilityInfo.isReduceMotionEnabled().then(keep, () => undefined);
  return () => subscription.remove();
}
