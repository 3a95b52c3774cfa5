/**
 * The way in and out of an open message: it grows out of the cover that was tapped, and shrinks back into it. Without
 * one it rises a little and settles.
 */
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useRef } from 'react';
import { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { feel } from '@/core/events/feel';
import { useWindowSize } from '@/platform/windowSize';
import type { Frame } from '@/shared/ui/motion/useTouchFeedback';
import { DURATION_FAST, EASING_ENTRANCE } from '@/shared/ui/theme/motion';

const SPRING = { damping: 18, stiffness: 260, mass: 1 };
const FADE_IN = { duration: 250, easing: EASING_ENTRANCE };
const FADE_OUT = { duration: DURATION_FAST, easing: EASING_ENTRANCE };
const CORNERS = 24;

/** Where the page is at first, from the screen's upper left corner. */
interface Pose {
  readonly scale: number;
  readonly x: number;
  readonly y: number;
  /** How much of the page's height is seen. */
  readonly part: number;
}

interface Size {
  readonly width: number;
  readonly height: number;
}

/** As wide as the cover, and cut off where that ends. */
function poseOf(frame: Frame | undefined, { width, height }: Size): Pose {
  if (frame) {
    const scale = frame.width / width;
    return { scale, x: frame.x, y: frame.y, part: Math.min(1, frame.height / scale / height) };
  }
  const scale = 0.85;
  return { scale, x: (width * (1 - scale)) / 2, y: (height * (1 - scale)) / 2 + 50, part: 1 };
}

export function useGrowth(messageId: string, frame: Frame | undefined) {
  const navigation = useNavigation();
  const window = useWindowSize();
  const start = useRef<Pose>(poseOf(frame, window));
  start.current = poseOf(frame, window);
  /** From 0, in the cover's place, to 1, over the whole screen. */
  const growth = useSharedValue(0);
  const opacity = useSharedValue(0);
  const pose = useSharedValue(start.current);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another message comes in anew
  useEffect(() => {
    pose.value = start.current;
    growth.value = 0;
    opacity.value = 0;
    opacity.value = withTiming(1, FADE_IN);
    growth.value = withSpring(1, SPRING);
    feel('impactLight', 'message_body_open');
  }, [messageId]);

  const isLeaving = useRef(false);
  const leave = useCallback(
    (finish: () => void) => {
      pose.value = start.current;
      growth.value = withTiming(0, FADE_IN);
      opacity.value = withTiming(0, FADE_OUT, (finished) => {
        if (finished) scheduleOnRN(finish);
      });
      feel('selection', 'message_body_close');
    },
    [growth, opacity, pose],
  );
  useEffect(
    () =>
      navigation.addListener('beforeRemove', (event) => {
        // Whoever is in a hurry does not wait for the motion.
        if (isLeaving.current) return;
        isLeaving.current = true;
        event.preventDefault();
        leave(() => navigation.dispatch(event.data.action));
      }),
    [navigation, leave],
  );

  return useAnimatedStyle(() => {
    const away = 1 - growth.value;
    const { scale, x, y, part } = pose.value;
    return {
      opacity: opacity.value,
      height: `${100 * (1 - (1 - part) * Math.max(0, away))}%`,
      borderRadius: Math.max(0, away * CORNERS),
      transform: [{ translateX: x * away }, { translateY: y * away }, { scale: 1 + (scale - 1) * away }],
    };
  });
}
