/** A green disc with a tick: a ring sweeps round, the disc pops and fills, and the tick is drawn. */
import { memo, useEffect, useRef } from 'react';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedProps,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, G, Path } from 'react-native-svg';
import { scheduleOnRN } from 'react-native-worklets';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { LOADING_SIZE, LOADING_THICKNESS, type LoadingSize } from '@/shared/ui/primitives/OrvikLoading';
import { markPath } from '@/shared/ui/primitives/ProgressRing';
import { EASING_ENTRANCE, EASING_LOOP, EASING_SYMMETRIC } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface SuccessCheckmarkProps {
  readonly size?: LoadingSize | number;
  /** False shows it finished. */
  readonly autoPlay?: boolean;
  readonly onComplete?: () => void;
  readonly playSoundEffect?: boolean;
  readonly hapticFeedback?: boolean;
}

const GREEN = '#46B300';
/** Of the tick against the disc. */
const TICK_SCALE = 0.87;
const SWEEP = { duration: 383, easing: EASING_LOOP };
const POP = [
  [0.9, { duration: 83, easing: EASING_LOOP }],
  [1.1, { duration: 84, easing: EASING_ENTRANCE }],
  [1, { duration: 50, easing: EASING_LOOP }],
] as const;
const FILL_AT_MS = 516;
const FILL = { duration: 50, easing: Easing.in(Easing.quad) };
const TICK_AT_MS = 583;
const TICK = { duration: 183, easing: EASING_SYMMETRIC };

const AnimatedCircle = Animated.createAnimatedComponent(Circle);
const AnimatedPath = Animated.createAnimatedComponent(Path);

export const SuccessCheckmark = memo(function SuccessCheckmark(props: SuccessCheckmarkProps) {
  const { size = 'md', autoPlay = true, hapticFeedback = true } = props;
  const theme = useTheme();
  const side = typeof size === 'number' ? size : theme.size[LOADING_SIZE[size]];
  const width = LOADING_THICKNESS[typeof size === 'number' ? 'md' : size];
  const start = autoPlay ? 0 : 1;
  const sweep = useSharedValue(start);
  const scale = useSharedValue(1);
  const fill = useSharedValue(start);
  const tick = useSharedValue(start);
  const latest = useRef(props);
  useEffect(() => {
    latest.current = props;
  });

  useEffect(() => {
    if (!autoPlay) return;
    const complete = () => {
      const { playSoundEffect = true, onComplete } = latest.current;
      if (playSoundEffect) emitSystemEvent(Events.UI_PLAY_SOUND, { sound: 'completed' });
      onComplete?.();
    };
    const drawTick = () => {
      if (hapticFeedback) feel('notificationSuccess', 'success_checkmark');
      tick.value = withTiming(1, TICK, (finished) => {
        if (finished) scheduleOnRN(complete);
      });
    };
    sweep.value = withTiming(1, SWEEP);
    const timers = [
      setTimeout(() => {
        scale.value = withSequence(...POP.map(([to, timing]) => withTiming(to, timing)));
      }, SWEEP.duration),
      setTimeout(() => {
        fill.value = withTiming(1, FILL);
      }, FILL_AT_MS),
      setTimeout(drawTick, TICK_AT_MS),
    ];
    return () => {
      for (const timer of timers) clearTimeout(timer);
      for (const value of [sweep, scale, fill, tick]) cancelAnimation(value);
    };
  }, [autoPlay, hapticFeedback, sweep, scale, fill, tick]);

  const center = side / 2;
  const radius = center - width / 2;
  const circumference = 2 * Math.PI * radius;
  const whole = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  const ring = useAnimatedProps(() => ({
    strokeDashoffset: circumference * (1 - sweep.value),
    // Round ends of nothing are a dot.
    strokeOpacity: sweep.value > 0 ? 1 : 0,
  }));
  const disc = useAnimatedProps(() => ({ fillOpacity: fill.value }));
  const mark = useAnimatedProps(() => ({ d: markPath('success', center, tick.value) }));
  const circle = { cx: center, cy: center, r: radius } as const;
  const round = { strokeLinecap: 'round', strokeLinejoin: 'round', fill: 'none' } as const;
  return (
    <Animated.View aria-hidden style={[{ width: side, height: side }, whole]}>
      <Svg width={side} height={side}>
        <AnimatedCircle animatedProps={disc} {...circle} fill={GREEN} />
        <AnimatedCircle
          animatedProps={ring}
          {...circle}
          {...round}
          stroke={GREEN}
          strokeWidth={width}
          strokeDasharray={[circumference, circumference]}
          transform={`rotate(-90 ${center} ${center})`}
        />
        <G transform={`translate(${center * (1 - TICK_SCALE)} ${center * (1 - TICK_SCALE)}) scale(${TICK_SCALE})`}>
          <AnimatedPath animatedProps={mark} {...round} stroke="white" strokeWidth={width / TICK_SCALE} />
        </G>
      </Svg>
    </Animated.View>
  );
});
SuccessCheckmark.displayName = 'SuccessCheckmark';
