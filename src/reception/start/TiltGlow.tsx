/** A glow behind the first screen that wakes as the phone is tilted, and rises with the keyboard. */
import { useIsFocused } from '@react-navigation/native';
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  interpolate,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { useWindowSize } from '@/platform/windowSize';
import { useKeyboardOffset } from '@/shared/ui/modals/useKeyboardOffset';
import { useGravitySensor } from '@/shared/ui/motion/useGravitySensor';
import { useIsAppActive } from '@/shared/ui/motion/useIsAppActive';

const COLORS = [
  'rgba(240, 147, 11, 0.2)',
  'rgba(255, 179, 0, 0.6)',
  'rgba(255, 185, 48, 0.4)',
  'rgba(240, 147, 11, 1)',
  'rgba(178, 108, 0, 0.8)',
] as const;
const STOPS = [0, 0.25, 0.5, 0.75, 1] as const;
/** Of the pull along the screen's own axis: from here on the phone counts as lying. */
const FULL_TILT = 3.5;
const MOST_OPACITY = 0.85;
const SETTLE = { damping: 20, stiffness: 80 };
const FOCUS_MS = 350;
const KEYBOARD_HEIGHT = 350;
/** All in shares of the screen's height. */
const START = 0.22;
const RISE = 0.1;
/** The layer goes on below the screen by what it rises. */
const LAYER = 1 + RISE;
const FROM = { x: 0.5, y: START / LAYER };
const TO = { x: 0.5, y: 1 / LAYER };

export function TiltGlow() {
  const isFocused = useIsFocused();
  const isActive = useIsAppActive();
  const isStill = useReducedMotion();
  const { height } = useWindowSize();
  const keyboard = useKeyboardOffset();
  const gravity = useSharedValue(0);
  const focus = useSharedValue(isFocused ? 1 : 0);
  useEffect(() => {
    focus.value = withTiming(isFocused ? 1 : 0, { duration: FOCUS_MS });
  }, [focus, isFocused]);

  const glow = useAnimatedStyle(() => {
    const tilt = interpolate(Math.abs(gravity.value), [0, FULL_TILT], [0, 1], 'clamp');
    const rise = interpolate(keyboard.value, [0, KEYBOARD_HEIGHT], [0, RISE * height], 'clamp');
    return {
      opacity: withSpring(tilt * MOST_OPACITY * focus.value, SETTLE),
      transform: [{ translateY: -rise }],
    };
  });
  return (
    <>
      {isFocused && isActive && !isStill ? <GravityTiltDriver gz={gravity} /> : null}
      <Animated.View style={[styles.layer, glow]}>
        <LinearGradient colors={COLORS} locations={STOPS} start={FROM} end={TO} style={StyleSheet.absoluteFill} />
      </Animated.View>
    </>
  );
}

/** Reads the sensor for as long as it is mounted. */
function GravityTiltDriver({ gz }: { readonly gz: SharedValue<number> }) {
  const gravity = useGravitySensor();
  useAnimatedReaction(
    () => gravity.gz.value,
    (value) => {
      gz.value = value;
    },
  );
  useEffect(
    () => () => {
      gz.value = 0;
    },
    [gz],
  );
  return null;
}

const styles = StyleSheet.create({
  layer: { pointerEvents: 'none', position: 'absolute', top: 0, left: 0, right: 0, height: `${LAYER * 100}%` },
});
