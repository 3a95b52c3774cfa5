/**
 * Gives a tappable view a physical press: it sinks under the finger, springs back a little past its
 * size when the tap counts, and is simply back when the finger slides away.
 */
import { useCallback, useEffect, useMemo, useRef } from 'react';
import type { View } from 'react-native';
import {
  cancelAnimation,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { feel } from '@/core/events/feel';
import { clock } from '@/platform/clock';
import { useGuardedCallback } from '@/shared/ui/primitives/tapGuard';
import {
  DURATION_SINK,
  EASING_ENTRANCE,
  SCALE_OVERSHOOT,
  SCALE_SINK,
  SPRING_TAP,
  SPRING_TAP_SETTLE,
  SPRING_TOUCH_DISABLE,
} from '@/shared/ui/theme/motion';

/** Where a view stands in the window. */
export interface Frame {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

export interface TouchFeedbackOptions {
  /** Told where the view stood when the finger came down, if that is measured. */
  readonly onPress: (frame?: Frame) => void;
  readonly enableSinkSpring?: boolean;
  readonly enableFrameMeasurement?: boolean;
  readonly sinkScale?: number;
  /** For the owner's touchable; the sinking says enough. */
  readonly activeOpacity?: number;
  /** While true, on the UI thread, nothing is pressed. */
  readonly disabled?: SharedValue<boolean>;
  readonly enableHaptic?: boolean;
}

const SINK = { duration: DURATION_SINK, easing: EASING_ENTRANCE };

export function useTouchFeedback({
  onPress,
  enableSinkSpring = true,
  enableFrameMeasurement = true,
  sinkScale = SCALE_SINK,
  activeOpacity = 1,
  disabled,
  enableHaptic = true,
}: TouchFeedbackOptions) {
  const ref = useRef<View>(null);
  const scale = useSharedValue(1);
  /** The touch under way, or the last one; another object once it is over for good. */
  const touch = useRef<{ isDown: boolean; isTap: boolean; frame?: Frame }>({ isDown: false, isTap: false });

  const settle = useCallback(() => {
    touch.current = { isDown: false, isTap: false };
    cancelAnimation(scale);
    scale.value = 1;
  }, [scale]);

  const handlePressIn = useCallback(() => {
    if (disabled?.value) return;
    settle();
    const own = touch.current;
    own.isDown = true;
    if (enableHaptic) feel('selection');
    const sink = () => {
      // The finger may have left while the view was measured.
      if (enableSinkSpring && touch.current === own && own.isDown) scale.value = withTiming(sinkScale, SINK);
    };
    if (!enableFrameMeasurement || !ref.current) return sink();
    ref.current.measureInWindow((x, y, width, height) => {
      own.frame = { x, y, width, height };
      sink();
    });
  }, [disabled, enableFrameMeasurement, enableHaptic, enableSinkSpring, scale, settle, sinkScale]);

  const handlePressOut = useCallback(() => {
    const own = touch.current;
    own.isDown = false;
    // The tap is told after the finger has left.
    clock.nextFrame(() => {
      if (!enableSinkSpring || touch.current !== own || disabled?.value) return;
      if (own.isTap)
        scale.value = withSequence(withSpring(SCALE_OVERSHOOT, SPRING_TAP), withSpring(1, SPRING_TAP_SETTLE));
      else settle();
    });
  }, [disabled, enableSinkSpring, scale, settle]);

  const tell = useGuardedCallback(onPress);
  const handlePress = useCallback(() => {
    if (disabled?.value) return;
    touch.current.isTap = true;
    tell(touch.current.frame);
  }, [disabled, tell]);

  /** For a row that shows another thing from now on. */
  const reset = useCallback(() => {
    if (!touch.current.isDown) settle();
  }, [settle]);

  useAnimatedReaction(
    () => disabled?.value ?? false,
    (isDisabled, wasDisabled) => {
      if (isDisabled && wasDisabled === false) scale.value = withSpring(1, SPRING_TOUCH_DISABLE);
    },
  );
  useEffect(() => settle, [settle]);

  const animatedStyle = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return useMemo(
    () => ({ animatedStyle, handlePressIn, handlePressOut, handlePress, ref, activeOpacity, scale, reset }),
    [animatedStyle, handlePressIn, handlePressOut, handlePress, activeOpacity, scale, reset],
  );
}
