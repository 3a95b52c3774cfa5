/** Four marks over the camera's picture: they swing while it looks for codes, and take hold of one that it has found. */
import { memo, useEffect, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  type SharedValue,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { Path, Svg } from 'react-native-svg';
import {
  DURATION_FAST,
  DURATION_STANDARD,
  EASING_ENTRANCE,
  EASING_SYMMETRIC,
  ESSENTIAL_MOTION,
} from '@/shared/ui/theme/motion';
import { resolveTextColor } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { CodeFrame } from '../scanRecords';
import { type Box, getCodeBox, getScanBox, mix } from './frameGeometry';

const SWING_MS = 1200;
const LEG = 24;
const STROKE = 6;
/** Half of the stroke and its shade lie outside of the box. */
const OUTSIDE = STROKE;
const SIDE = LEG + 2 * OUTSIDE;
const MARK = `M0 ${LEG}V12A12 12 0 0 1 12 0H${LEG}`;

/** White paper is what the camera sees most. */
const SHADE = { stroke: '#00000066', strokeWidth: STROKE + 3, strokeLinecap: 'round', fill: 'none' } as const;

const CORNERS = [
  { isRight: false, isBottom: false, turn: '0deg' },
  { isRight: true, isBottom: false, turn: '90deg' },
  { isRight: false, isBottom: true, turn: '-90deg' },
  { isRight: true, isBottom: true, turn: '180deg' },
] as const;

interface CornerProps {
  readonly corner: (typeof CORNERS)[number];
  readonly box: SharedValue<Box>;
  readonly hold: SharedValue<number>;
  readonly colors: readonly [looking: string, found: string];
}

function Corner({ corner: { isRight, isBottom, turn }, box, hold, colors }: CornerProps) {
  const place = useAnimatedStyle(() => {
    const { x, y, width, height } = box.value;
    return {
      transform: [
        { translateX: x + (isRight ? width - LEG : 0) - OUTSIDE },
        { translateY: y + (isBottom ? height - LEG : 0) - OUTSIDE },
        { rotate: turn },
      ],
    };
  });
  const looking = useAnimatedStyle(() => ({ opacity: hold.value > 0.5 ? 0 : 1 }));
  const found = useAnimatedStyle(() => ({ opacity: hold.value > 0.5 ? 1 : 0 }));
  return (
    <Animated.View style={[styles.corner, place]}>
      {[looking, found].map((style, index) => (
        <Animated.View key={colors[index]} style={[StyleSheet.absoluteFill, style]}>
          <Svg width={SIDE} height={SIDE} viewBox={`${-OUTSIDE} ${-OUTSIDE} ${SIDE} ${SIDE}`}>
            <Path d={MARK} {...SHADE} />
            <Path d={MARK} fill="none" stroke={colors[index]} strokeWidth={STROKE} strokeLinecap="round" />
          </Svg>
        </Animated.View>
      ))}
    </Animated.View>
  );
}

interface ScanFrameProps {
  readonly detectedFrame?: CodeFrame;
  readonly cameraLayout: { readonly width: number; readonly height: number };
}

export const ScanFrame = memo(function ScanFrame({ detectedFrame, cameraLayout }: ScanFrameProps) {
  const theme = useTheme();
  const progress = useSharedValue(0);
  const hold = useSharedValue(0);
  /** The last code's, so that the marks come from there when it is let go. */
  const target = useSharedValue<Box | null>(null);

  useEffect(() => {
    if (detectedFrame) {
      cancelAnimation(progress);
      target.set(getCodeBox(detectedFrame, cameraLayout));
      hold.set(withTiming(1, { duration: DURATION_STANDARD, easing: EASING_ENTRANCE }));
    } else {
      hold.set(withTiming(0, { duration: DURATION_FAST }));
      const swing = { duration: SWING_MS, easing: EASING_SYMMETRIC, reduceMotion: ESSENTIAL_MOTION };
      progress.set(withRepeat(withTiming(100, swing), -1, true, undefined, ESSENTIAL_MOTION));
    }
    return () => {
      cancelAnimation(progress);
      cancelAnimation(hold);
    };
  }, [detectedFrame, cameraLayout, progress, hold, target]);

  const box = useDerivedValue(() => {
    const looking = getScanBox(cameraLayout, progress.value);
    return target.value ? mix(looking, target.value, hold.value) : looking;
  });
  const colors = useMemo(
    () => [resolveTextColor(theme.colors, 'primary'), resolveTextColor(theme.colors, 'success')] as const,
    [theme],
  );
  return (
    <View aria-hidden pointerEvents="none" style={StyleSheet.absoluteFill}>
      {CORNERS.map((corner) => (
        <Corner key={corner.turn} {...{ corner, box, hold, colors }} />
      ))}
    </View>
  );
});
ScanFrame.displayName = 'ScanFrame';

const styles = StyleSheet.create({ corner: { position: 'absolute', width: SIDE, height: SIDE } });
