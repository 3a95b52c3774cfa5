/** A phone that leans towards a tag, in a ring. */
import { memo, useEffect, useId } from 'react';
import Animated, {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedProps,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { Circle, ClipPath, Defs, G, Path, Rect, Svg } from 'react-native-svg';
import { ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { barShape, phonePath, SCREEN_BAR, SPEAKER, shinePath } from './iconShapes';

export const NFC_COLOR = '#0E84FF';
/** In shares of the icon's side. */
export const NFC_RING_R = 0.43;
export const NFC_RING_SW = 0.04813;
const INSIDE = 0.41;
const OUTLINE = 0.02406;

const LEAN_MS = 1000;
const LEAN = Easing.bezier(0.884, 0, 0.34, 1);

const AnimatedPath = Animated.createAnimatedComponent(Path);
const AnimatedRect = Animated.createAnimatedComponent(Rect);

/** By the names of the theme's sizes. */
export const NFC_ICON_SIZE = {
  xxs: 'm16',
  xs: 'm24',
  sm: 'm36',
  md: 'm48',
  lg: 'm64',
  xl: 'm80',
  xxl: 'm96',
} as const;

interface PhoneProps {
  readonly side: number;
  readonly color: string;
  readonly progress: SharedValue<number>;
}

function Phone({ side, color, progress }: PhoneProps) {
  const shine = useAnimatedProps(() => ({ d: shinePath(side, progress.value) }));
  const outline = useAnimatedProps(() => ({ d: phonePath(side, progress.value) }));
  const bar = useAnimatedProps(() => barShape(SCREEN_BAR, side, progress.value));
  const speaker = useAnimatedProps(() => barShape(SPEAKER, side, progress.value));
  return (
    <>
      <AnimatedPath animatedProps={shine} fill={color} opacity={0.32} />
      <AnimatedPath animatedProps={outline} fill="none" stroke={color} strokeWidth={OUTLINE * side} />
      <AnimatedRect animatedProps={bar} fill={color} />
      <AnimatedRect animatedProps={speaker} rx={0.006 * side} fill={color} />
    </>
  );
}

interface NFCIconProps {
  /** In points, or by name. */
  readonly size?: number | keyof typeof NFC_ICON_SIZE;
  readonly color?: string;
  readonly animate?: boolean;
}

export const NFCIcon = memo(function NFCIcon({ size = 'md', color = NFC_COLOR, animate = true }: NFCIconProps) {
  const theme = useTheme();
  const side = typeof size === 'number' ? size : theme.size[NFC_ICON_SIZE[size]];
  const progress = useSharedValue(0);
  const clip = useId();
  useEffect(() => {
    if (!animate) {
      progress.set(0);
      return;
    }
    const lean = withTiming(1, { duration: LEAN_MS, easing: LEAN, reduceMotion: ESSENTIAL_MOTION });
    progress.set(withRepeat(lean, -1, true, undefined, ESSENTIAL_MOTION));
    return () => cancelAnimation(progress);
  }, [progress, animate]);
  const centre = { cx: side / 2, cy: side / 2 };
  return (
    <Svg width={side} height={side} aria-hidden>
      <Defs>
        <ClipPath id={clip}>
          <Circle {...centre} r={INSIDE * side} />
        </ClipPath>
      </Defs>
      <Circle {...centre} r={NFC_RING_R * side} fill="none" stroke={color} strokeWidth={NFC_RING_SW * side} />
      <G clipPath={`url(#${clip})`}>
        <Phone side={side} color={color} progress={progress} />
      </G>
    </Svg>
  );
});
NFCIcon.displayName = 'NFCIcon';
