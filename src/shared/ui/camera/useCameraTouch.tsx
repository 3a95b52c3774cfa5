/** What fingers do on a camera's picture: two of them zoom, one sharpens it where it taps. */
import { useMemo } from 'react';
import { StyleSheet } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import Animated, {
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { CameraDevice } from '@/platform/camera/types';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const GREATEST_ZOOM = 8;
const RING = 80;
const RING_SHOWN_MS = 800;

/** The zoom goes to the camera's view, the gesture around it. `onTap` must stay the same function. */
export function useCameraTouch(device: CameraDevice, onTap: (x: number, y: number) => void) {
  const [least, greatest] = [Math.max(1, device.minZoom), Math.min(device.maxZoom, GREATEST_ZOOM)];
  const factor = useSharedValue(least);
  const before = useSharedValue(least);
  /** The camera takes its time for each change, and refuses what lies a hair outside of its range. */
  const zoom = useDerivedValue(() => Math.min(greatest, Math.max(least, Math.round(factor.value * 10) / 10)));
  const gesture = useMemo(() => {
    const pinch = Gesture.Pinch()
      .onStart(() => {
        before.value = factor.value;
      })
      .onUpdate(({ scale }) => {
        factor.value = Math.min(greatest, Math.max(least, before.value * scale));
      });
    const tap = Gesture.Tap().onEnd(({ x, y }, isTap) => {
      if (isTap) scheduleOnRN(onTap, x, y);
    });
    return Gesture.Race(pinch, tap);
  }, [before, factor, greatest, least, onTap]);
  return { gesture, zoom };
}

/** A ring where the picture is made sharp. */
export function useFocusRing(color?: string) {
  const theme = useTheme();
  const centre = useSharedValue({ x: 0, y: 0 });
  const level = useSharedValue(0);
  const style = useAnimatedStyle(() => ({
    opacity: level.value,
    transform: [{ translateX: centre.value.x - RING / 2 }, { translateY: centre.value.y - RING / 2 }],
  }));
  const show = (x: number, y: number) => {
    const fade = { duration: DURATION_FAST };
    centre.set({ x, y });
    level.set(withSequence(withTiming(1, fade), withDelay(RING_SHOWN_MS, withTiming(0, fade))));
  };
  const ring = (
    <Animated.View
      pointerEvents="none"
      style={[styles.ring, { borderColor: color ?? theme.colors.primary.main }, style]}
    />
  );
  return { ring, show };
}

const styles = StyleSheet.create({
  ring: { position: 'absolute', left: 0, top: 0, width: RING, height: RING, borderRadius: RING / 2, borderWidth: 2 },
});
