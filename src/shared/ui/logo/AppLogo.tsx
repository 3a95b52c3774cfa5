/** The product's logo, still or opening: the two pieces swing apart and the tag gets its hole. */
import { useEffect, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedProps,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, G, Path, RadialGradient, Stop } from 'react-native-svg';
import { scheduleOnRN } from 'react-native-worklets';
import { EASING_ACCORDION, EASING_GLOW } from '@/shared/ui/theme/motion';
import { CANVAS, HOLE, LEAN, LEFT_PIECE, PIVOT, rightPiece } from './logoShape';

type LogoVariant = 'colored' | 'white' | 'dark' | 'light' | 'solid';
type AnimatedVariant = Extract<LogoVariant, 'colored' | 'white' | 'solid'>;

interface AnimationProps {
  readonly size?: number;
  readonly testID?: string;
  readonly strokeColor?: string;
  readonly fillColors?: { readonly left?: string; readonly right?: string };
  readonly onAnimationComplete?: () => void;
  /** Milliseconds of the opening that the person has seen already. */
  readonly elapsed?: number;
}

interface AppLogoProps extends AnimationProps {
  readonly variant?: LogoVariant;
  /** Lets the navigator carry the logo from one screen to the next. */
  readonly sharedTransitionTag?: string;
  readonly animated?: boolean;
}

interface AnimatedAppLogoProps extends AnimationProps {
  readonly variant?: AnimatedVariant;
}

const LIGHT_AMBER = '#FFD166';
const AMBER = '#FFB300';
const DEEP_AMBER = '#E09500';

/** Left and right piece; the left of a plain logo is paler, so that the two can be told apart. */
const STILL_COLORS: Readonly<Record<LogoVariant, { left: string; right: string; leftOpacity: number }>> = {
  colored: { left: LIGHT_AMBER, right: AMBER, leftOpacity: 1 },
  white: { left: '#FFFFFF', right: '#FFFFFF', leftOpacity: 0.6 },
  dark: { left: '#333333', right: '#333333', leftOpacity: 0.6 },
  light: { left: '#F5F5F5', right: '#F5F5F5', leftOpacity: 0.6 },
  solid: { left: LIGHT_AMBER, right: AMBER, leftOpacity: 1 },
};

const OPENING_COLORS: Readonly<Record<AnimatedVariant, { left: string; right: string; ring: string }>> = {
  colored: { left: LIGHT_AMBER, right: AMBER, ring: '#FFFFFF' },
  white: { left: '#FFFFFF', right: '#FFFFFF', ring: 'rgba(255, 179, 0, 0.6)' },
  solid: { left: LIGHT_AMBER, right: AMBER, ring: '#FFFFFF' },
};

const VIEW_BOX = `0 0 ${CANVAS} ${CANVAS}`;
const RING_LENGTH = 2 * Math.PI * HOLE.radius;
const RIM_COLOR = '#5D4000';

const OPENING_MS = 2300;
const swing = EASING_ACCORDION.factory();
const glow = EASING_GLOW.factory();
const fade = Easing.inOut(Easing.quad);

/** How far a movement has come that takes its part of the opening. */
function progress(time: number, startsAt: number, duration: number, easing: (share: number) => number): number {
  'worklet';
  return easing(Math.min(1, Math.max(0, (time - startsAt) / duration)));
}

export function AppLogo({
  size = 120,
  variant = 'colored',
  testID = 'app-logo',
  sharedTransitionTag,
  animated = false,
  ...animation
}: AppLogoProps) {
  const logo =
    animated && isAnimated(variant) ? (
      <AnimatedAppLogo size={size} variant={variant} testID={testID} {...animation} />
    ) : (
      <StillLogo size={size} variant={variant} testID={testID} />
    );
  if (!sharedTransitionTag) return logo;
  return <Animated.View sharedTransitionTag={sharedTransitionTag}>{logo}</Animated.View>;
}

function isAnimated(variant: LogoVariant): variant is AnimatedVariant {
  return Object.hasOwn(OPENING_COLORS, variant);
}

function StillLogo({ size, variant, testID }: { size: number; variant: LogoVariant; testID: string }) {
  const gradient = useId();
  const { left, right, leftOpacity } = STILL_COLORS[variant] ?? STILL_COLORS.colored;
  return (
    <Svg width={size} height={size} viewBox={VIEW_BOX} testID={testID}>
      <Glow id={gradient} inner={left} outer={right} />
      <G transform={LEAN}>
        <Path d={LEFT_PIECE} fill={left} fillOpacity={leftOpacity} />
        <Path d={rightPiece(HOLE.radius)} fillRule="evenodd" fill={variant === 'solid' ? `url(#${gradient})` : right} />
      </G>
    </Svg>
  );
}

/** Light that falls on the tag from above; placed in the leant drawing, where above is to the upper right. */
function Glow({ id, inner, outer }: { readonly id: string; readonly inner: string; readonly outer: string }) {
  return (
    <Defs>
      <RadialGradient id={id} gradientUnits="userSpaceOnUse" cx={HOLE.uprightX + 32} cy={HOLE.uprightY - 32} r={292}>
        <Stop offset="0%" stopColor={inner} />
        <Stop offset="70%" stopColor={outer} />
        <Stop offset="100%" stopColor={DEEP_AMBER} stopOpacity={0.85} />
      </RadialGradient>
    </Defs>
  );
}

const AnimatedPath = Animated.createAnimatedComponent(Path);
const AnimatedCircle = Animated.createAnimatedComponent(Circle);

export function AnimatedAppLogo({
  size = 120,
  variant = 'colored',
  testID = 'animated-app-logo',
  strokeColor,
  fillColors,
  onAnimationComplete,
  elapsed = 0,
}: AnimatedAppLogoProps) {
  const gradient = useId();
  // One clock for all movements, so that the logo can also go on where another one stood.
  const time = useSharedValue(elapsed);
  useEffect(() => {
    const duration = Math.max(0, OPENING_MS - elapsed);
    time.value = withTiming(OPENING_MS, { duration, easing: Easing.linear }, (finished) => {
      if (finished && onAnimationComplete) scheduleOnRN(onAnimationComplete);
    });
  }, [onAnimationComplete, elapsed, time]);

  const leftOpacity = variant === 'solid' ? 1 : 0.6;
  const angle = useDerivedValue(() => 45 * (1 - progress(time.value, 0, 800, swing)));
  const holeRadius = useDerivedValue(() => HOLE.radius * progress(time.value, 1500, 400, glow));
  const leftStyle = useAnimatedStyle(() => ({
    opacity: 1 - (1 - leftOpacity) * progress(time.value, 600, 400, fade),
    transform: [{ rotate: `${angle.value}deg` }],
  }));
  const rightStyle = useAnimatedStyle(() => ({ transform: [{ rotate: `${-angle.value}deg` }] }));
  const tag = useAnimatedProps(() => ({ d: rightPiece(holeRadius.value) }));
  const rim = useAnimatedProps(() => ({ r: holeRadius.value }));
  const ring = useAnimatedProps(() => ({
    strokeDashoffset: RING_LENGTH * (1 - progress(time.value, 1000, 500, glow)),
    strokeOpacity: 1 - progress(time.value, 2000, 300, fade),
  }));

  const colors = OPENING_COLORS[variant];
  const left = fillColors?.left ?? colors.left;
  const center = { cx: HOLE.x, cy: HOLE.y, fill: 'none' };
  return (
    <View testID={testID} style={{ width: size, height: size }}>
      <Animated.View style={[StyleSheet.absoluteFill, styles.layer, leftStyle]}>
        <Svg width={size} height={size} viewBox={VIEW_BOX}>
          <Path d={LEFT_PIECE} transform={LEAN} fill={left} />
        </Svg>
      </Animated.View>
      <Animated.View style={[StyleSheet.absoluteFill, styles.layer, rightStyle]}>
        <Svg width={size} height={size} viewBox={VIEW_BOX}>
          <Glow id={gradient} inner={left} outer={fillColors?.right ?? colors.right} />
          <G transform={LEAN}>
            <AnimatedPath animatedProps={tag} fillRule="evenodd" fill={`url(#${gradient})`} />
          </G>
          <AnimatedCircle
            animatedProps={ring}
            {...center}
            r={HOLE.radius}
            stroke={strokeColor ?? colors.ring}
            strokeWidth={4}
            strokeLinecap="round"
            strokeDasharray={[RING_LENGTH]}
          />
          <AnimatedCircle animatedProps={rim} {...center} stroke={RIM_COLOR} strokeWidth={2.5} strokeOpacity={0.35} />
        </Svg>
      </Animated.View>
    </View>
  );
}

const percent = (length: number) => `${(100 * length) / CANVAS}%`;
const styles = StyleSheet.create({
  layer: { transformOrigin: [percent(PIVOT.x), percent(PIVOT.y), 0] },
});
