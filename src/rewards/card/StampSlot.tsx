/** One place on a stamp card: printed empty, then stamped by hand, never quite straight. */
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { feel } from '@/core/events/feel';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';
import { DURATION_LONG, EASING_ENTRANCE, EASING_LOOP, SPRING_BLOOM } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { AMBER, GREEN, type Ink } from './inks';
import { StampImage } from './StampImage';

export interface StampPlace {
  readonly index: number;
  readonly size: number;
  readonly state: 'stamped' | 'next' | 'empty' | 'locked';
  /** The last one earns the reward. */
  readonly isGoal: boolean;
  /** The brand's own stamp, or what it prints on an empty place. */
  readonly picture?: string;
  /** Stands in for a picture that can't be had. */
  readonly logo?: string | null;
}

interface StampSlotProps extends StampPlace {
  readonly isFull: boolean;
  /** Milliseconds until it comes down; none for one that the person has seen before. */
  readonly landsIn?: number;
}

const TILTS = [-9, 6, -4, 10, -7, 3, 8, -5];
const PULSE = { duration: 1100, easing: EASING_LOOP };
/** From high above the card until it touches the paper. */
const TOUCH_MS = 130;
const AT_REST_MS = 1200;

export function StampSlot({ index, size, state, isGoal, picture, logo, isFull, landsIn }: StampSlotProps) {
  const ink = isFull ? GREEN : AMBER;
  const stamp = <Print index={index} size={size} picture={picture} logo={logo} ink={ink} isGoal={isGoal && isFull} />;
  return (
    <View style={{ width: size, height: size }}>
      {state === 'stamped' && landsIn === undefined ? null : (
        <Empty index={index} size={size} state={state} isGoal={isGoal} picture={picture} logo={logo} />
      )}
      {state !== 'stamped' ? null : landsIn === undefined ? (
        stamp
      ) : (
        <Landing size={size} ink={ink} delay={landsIn}>
          {stamp}
        </Landing>
      )}
    </View>
  );
}

function Empty({ index, size, state, isGoal, picture, logo }: StampPlace) {
  const { colors } = useTheme();
  const isNext = state === 'next';
  const color = isNext ? AMBER.fill : colors.border.primary;
  const ring = { borderRadius: size / 2, borderColor: color, borderStyle: isNext ? 'solid' : 'dashed' } as const;
  const place = (
    <View style={[FIXED_POSITION, styles.middle, styles.ring, ring]}>
      {picture && state !== 'stamped' ? (
        <StampImage pictures={[picture, logo]} size={size * 0.7} color={colors.text.tertiary} isEarned={false} />
      ) : isGoal ? (
        <OrvikIcon name="redeem" type="material" size={size * 0.36} color="tertiary" allowFontScaling={false} />
      ) : state === 'locked' && index === 0 ? (
        <OrvikIcon name="lock" type="material" size={size * 0.32} color="tertiary" allowFontScaling={false} />
      ) : (
        <OrvikText size="body2" weight="bold" color="tertiary" allowFontScaling={false}>
          {String(index + 1)}
        </OrvikText>
      )}
    </View>
  );
  return isNext ? <Pulse>{place}</Pulse> : place;
}

/** Where the next stamp goes. */
function Pulse({ children }: { readonly children: ReactNode }) {
  const scale = useSharedValue(1);
  useEffect(() => {
    scale.value = withRepeat(withSequence(withTiming(1.08, PULSE), withTiming(1, PULSE)), -1);
    return () => cancelAnimation(scale);
  }, [scale]);
  const style = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return <Animated.View style={[FIXED_POSITION, style]}>{children}</Animated.View>;
}

interface PrintProps extends Pick<StampPlace, 'index' | 'size' | 'picture' | 'logo' | 'isGoal'> {
  readonly ink: Ink;
}

function Print({ index, size, picture, logo, ink, isGoal }: PrintProps) {
  const round = { borderRadius: size / 2, backgroundColor: ink.fill };
  const rim = { borderRadius: size / 2, borderColor: applyOpacity(ink.mark, 0.45), margin: size * 0.07 };
  const tilt = { transform: [{ rotate: `${TILTS[index % TILTS.length]}deg` }] };
  return (
    <View style={[FIXED_POSITION, styles.middle, round, tilt]}>
      {picture ? (
        <StampImage pictures={[picture, logo]} size={size * 0.88} color={ink.mark} isEarned />
      ) : (
        <>
          <View style={[FIXED_POSITION, styles.rim, rim]} />
          <OrvikIcon
            name={isGoal ? 'redeem' : 'check'}
            type="material"
            size={size * 0.42}
            color={ink.mark}
            allowFontScaling={false}
          />
        </>
      )}
    </View>
  );
}

interface LandingProps extends Pick<StampSlotProps, 'size'> {
  readonly ink: Ink;
  readonly delay: number;
  readonly children: ReactNode;
}

/** Comes down on the paper, which gives a little, and leaves a ring of ink that dries. */
function Landing({ size, ink, delay, children }: LandingProps) {
  const [isAtRest, setAtRest] = useState(false);
  const height = useSharedValue(1);
  const drying = useSharedValue(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it comes down once, when it was first to
  useEffect(() => {
    height.value = withDelay(delay, withSpring(0, SPRING_BLOOM));
    drying.value = withDelay(delay + TOUCH_MS, withTiming(1, { duration: DURATION_LONG, easing: EASING_ENTRANCE }));
    const touch = setTimeout(() => feel('impactMedium'), delay + TOUCH_MS);
    // Whatever the UI thread forgets while the app is away, the stamp is there.
    const rest = setTimeout(() => setAtRest(true), delay + AT_REST_MS);
    return () => {
      clearTimeout(touch);
      clearTimeout(rest);
    };
  }, []);
  const fall = useAnimatedStyle(() => ({
    opacity: interpolate(height.value, [0.6, 1], [1, 0], 'clamp'),
    transform: [
      { scale: interpolate(height.value, [-0.4, 0, 1], [0.92, 1, 2.1]) },
      { rotate: `${Math.max(0, height.value) * -24}deg` },
    ],
  }));
  const ring = useAnimatedStyle(() => ({
    opacity: drying.value === 0 ? 0 : 0.7 * (1 - drying.value),
    transform: [{ scale: 1 + drying.value * 0.55 }],
  }));
  if (isAtRest) return children;
  return (
    <>
      <Animated.View style={[FIXED_POSITION, styles.ring, { borderRadius: size / 2, borderColor: ink.fill }, ring]} />
      <Animated.View style={[FIXED_POSITION, fall]}>{children}</Animated.View>
    </>
  );
}

const styles = StyleSheet.create({
  middle: { alignItems: 'center', justifyContent: 'center' },
  ring: { borderWidth: 2 },
  rim: { borderWidth: 1.5 },
});
