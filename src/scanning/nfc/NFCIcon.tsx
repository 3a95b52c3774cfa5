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

function Phone({ side, progress }: { readonly side: number; readonly progress: SharedValue<number> }) {
  const shine = useAnimatedProps(() => ({ d: shinePath(side, progress.value) }));
  const outline = useAnimatedProps(() => ({ d: phonePath(side, progress.value) }));
  const bar = useAnimatedProps(() => barShape(SCREEN_BAR, side, progress.value));
  const speaker = useAnimatedProps(() => barShape(SPEAKER, side, progress.value));
  return (
    <>
      <AnimatedPath animatedProps={shine} fill={NFC_COLOR} opacity={0.32} />
      <AnimatedPath animatedProps={outline} fill="none" stroke={NFC_COLOR} strokeWidth={OUTLINE * side} />
      <AnimatedRect animatedProps={bar} fill={NFC_COLOR} />
      <AnimatedRect animatedProps={speaker} rx={0.006 * side} fill={NFC_COLOR} />
    </>
  );
}

export const NFCIcon = memo(function NFCIcon({ size }: { readonly size: number }) {
  const progress = useSharedValue(0);
  const clip = useId();
  useEffect(() => {
    const lean = withTiming(1, { duration: LEAN_MS, easing: LEAN, reduceMotion: ESSENTIAL_MOTION });
    progress.set(withRepeat(lean, -1, true, undefined, ESSENTIAL_MOTION));
    return () => cancelAnimation(progress);
  }, [progress]);
  const centre = { cx: size / 2, cy: size / 2 };
  return (
    <Svg width={size} height={size} aria-hidden>
      <Defs>
        <ClipPath id={clip}>
          <Circle {...centre} r={INSIDE * size} />
        </ClipPath>
      </Defs>
      <Circle {...centre} r={NFC_RING_R * size} fill="none" stroke={NFC_COLOR} strokeWidth={NFC_RING_SW * size} />
      <G clipPath={`url(#${clip})`}>
        <Phone side={size} progress={progress} />
      </G>
    </Svg>
  );
});
NFCIcon.displayName = 'NFCIcon';
