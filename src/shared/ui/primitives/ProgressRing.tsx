import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedProps,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Path } from 'react-native-svg';
import { scheduleOnRN } from 'react-native-worklets';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { feel } from '@/core/events/feel';
import { EASING_ENTRANCE, EASING_LOOP, ESSENTIAL_MOTION } from '@/shared/ui/theme/motion';

export type LoadingStatus = 'loading' | 'success' | 'failed' | 'error';

const SPIN_EASING = { linear: Easing.linear, inout: EASING_LOOP, out: EASING_ENTRANCE } as const;
export type SpinEasing = keyof typeof SPIN_EASING;

interface ProgressRingProps {
  readonly side: number;
  readonly color: string;
  readonly trackColor: string;
  readonly thickness: number;
  readonly status: LoadingStatus;
  readonly spinDuration: number;
  readonly spinEasing: SpinEasing;
  /** Degrees missing from the ring while it spins. */
  readonly spinGap: number;
  readonly ringFillDuration: number;
  readonly checkmarkDuration: number;
  readonly onAnimationComplete?: () => void;
  readonly playSoundEffect?: boolean;
  readonly playHaptic?: boolean;
}

type Point = readonly [x: number, y: number];

/** The strokes of each mark, in halves of the ring's side from its centre; drawn one after the other. */
const MARKS: Readonly<Record<Exclude<LoadingStatus, 'loading'>, readonly { from: Point; to: Point; until: number }[]>> =
  {
    success: [
      { from: [-0.368, 0.047], to: [-0.111, 0.343], until: 0.5 },
      { from: [-0.111, 0.343], to: [0.386, -0.364], until: 1 },
    ],
    failed: [
      { from: [-0.35, -0.35], to: [0.35, 0.35], until: 0.5 },
      { from: [0.35, -0.35], to: [-0.35, 0.35], until: 1 },
    ],
    error: [{ from: [0, -0.547], to: [0, 0.168], until: 0.8 }],
  };

/** The dot under an exclamation mark grows when the stem is done. */
const DOT = { y: 0.46, radius: 0.088, from: 0.8 };

/** The part of a mark that is drawn at a progress from 0 to 1. */
export function markPath(status: LoadingStatus, center: number, progress: number): string {
  'worklet';
  if (status === 'loading' || progress <= 0) return 'M0 0';
  let path = '';
  let start = 0;
  let end: Point | undefined;
  for (const { from, to, until } of MARKS[status]) {
    if (progress <= start) break;
    const share = Math.min(1, (progress - start) / (until - start));
    const x = from[0] + (to[0] - from[0]) * share;
    const y = from[1] + (to[1] - from[1]) * share;
    // Strokes that meet are one line, so that their corner is round.
    if (end?.[0] !== from[0] || end[1] !== from[1]) path += `M${center * (1 + from[0])} ${center * (1 + from[1])}`;
    path += `L${center * (1 + x)} ${center * (1 + y)}`;
    start = until;
    end = to;
  }
  return path;
}

const AnimatedPath = Animated.createAnimatedComponent(Path);
const AnimatedCircle = Animated.createAnimatedComponent(Circle);

export function ProgressRing(props: ProgressRingProps) {
  const { side, color, trackColor, thickness, status, spinDuration, spinEasing, spinGap } = props;
  const isLoading = status === 'loading';
  const rotation = useSharedValue(0);
  const progress = useSharedValue(0);

  // Read when a moment comes, so that a new callback or flag restarts nothing.
  const latest = useRef(props);
  useEffect(() => {
    latest.current = props;
  });

  useEffect(() => {
    if (status === 'loading') {
      progress.value = 0;
      rotation.value = 0;
      const turn = withTiming(360, {
        duration: spinDuration,
        easing: SPIN_EASING[spinEasing],
        reduceMotion: ESSENTIAL_MOTION,
      });
      rotation.value = withRepeat(turn, -1, false, undefined, ESSENTIAL_MOTION);
      return () => cancelAnimation(rotation);
    }

    const isSuccess = status === 'success';
    const complete = () => {
      const { playSoundEffect, onAnimationComplete } = latest.current;
      if (playSoundEffect) emitSystemEvent(Events.UI_PLAY_SOUND, { sound: isSuccess ? 'completed' : 'fail' });
      onAnimationComplete?.();
    };
    if (latest.current.playHaptic) feel(isSuccess ? 'notificationSuccess' : 'notificationError', `loading_${status}`);
    const drawMark = setTimeout(() => {
      progress.value = withTiming(1, { duration: latest.current.checkmarkDuration }, (finished) => {
        if (finished) scheduleOnRN(complete);
      });
    }, latest.current.ringFillDuration);
    return () => {
      clearTimeout(drawMark);
      cancelAnimation(progress);
    };
  }, [status, spinDuration, spinEasing, progress, rotation]);

  const center = side / 2;
  const radius = (side - thickness) / 2;
  const circumference = 2 * Math.PI * radius;
  const arc = (circumference * (360 - spinGap)) / 360;

  const spin = useAnimatedStyle(() => ({ transform: [{ rotate: `${rotation.value}deg` }] }));
  const mark = useAnimatedProps(() => ({ d: markPath(status, center, progress.value) }));
  const dot = useAnimatedProps(() => ({
    r: status === 'error' ? center * DOT.radius * Math.max(0, (progress.value - DOT.from) / (1 - DOT.from)) : 0,
  }));

  const stroke = { strokeWidth: thickness, strokeLinecap: 'round', strokeLinejoin: 'round', fill: 'none' } as const;
  return (
    <View style={{ width: side, height: side }}>
      <Animated.View style={[StyleSheet.absoluteFill, spin]}>
        <Svg width={side} height={side}>
          {trackColor ? <Circle cx={center} cy={center} r={radius} stroke={trackColor} {...stroke} /> : null}
          <Circle
            cx={center}
            cy={center}
            r={radius}
            stroke={color}
            strokeDasharray={isLoading ? [arc, circumference - arc] : undefined}
            transform={`rotate(-90 ${center} ${center})`}
            {...stroke}
          />
        </Svg>
      </Animated.View>
      {isLoading ? null : (
        <Svg width={side} height={side} style={StyleSheet.absoluteFill}>
          <AnimatedPath animatedProps={mark} stroke={color} {...stroke} />
          <AnimatedCircle animatedProps={dot} cx={center} cy={center * (1 + DOT.y)} fill={color} />
        </Svg>
      )}
    </View>
  );
}
