/**
 * The coming and going of something that fades or slides: 0 is away, 1 is there. What has gone is
 * to be taken out of the layout, or it stays in the way of fingers, keyboards and screen readers.
 */
import { useEffect, useState } from 'react';
import {
  cancelAnimation,
  type SharedValue,
  useSharedValue,
  type WithTimingConfig,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

export interface Presence {
  readonly presence: SharedValue<number>;
  readonly isGone: boolean;
  /** It rests in its place. */
  readonly isThere: boolean;
}

export function usePresence(
  isShown: boolean,
  { duration, easing }: Pick<WithTimingConfig, 'duration' | 'easing'>,
): Presence {
  const presence = useSharedValue(isShown ? 1 : 0);
  const [lastEnd, setLastEnd] = useState(isShown);
  useEffect(() => {
    presence.value = withTiming(isShown ? 1 : 0, { duration, easing }, (finished) => {
      if (finished) scheduleOnRN(setLastEnd, isShown);
    });
    return () => cancelAnimation(presence);
  }, [isShown, presence, duration, easing]);
  return { presence, isGone: !isShown && !lastEnd, isThere: isShown && lastEnd };
}
