/** The person's picture. Whoever has been with us for long has a golden ring around it, with the years on it. */
import { type ComponentProps, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  type SharedValue,
  useAnimatedProps,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withDelay,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, LinearGradient, Stop } from 'react-native-svg';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Avatar } from '@/shared/ui/controls/Avatar';
import type { EditableAvatarProps } from '@/shared/ui/controls/EditableAvatar';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { DURATION_FAST } from '@/shared/ui/theme/motion';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { Tenure } from './tenure';
import { usePictureZoom } from './usePictureZoom';

export const GOLD = '#D4A54A';
const SHINE = '#F5D983';
const SHINING = [SHINE, GOLD, SHINE, GOLD];

const SIDE = 160;
const RADIUS = 77;
const RING_LENGTH = 2 * Math.PI * RADIUS;
const BADGE = { delay: 350, from: 0.4, size: 38 };
const SPRING_RING = { damping: 18, stiffness: 90, mass: 1 };
const SPRING_BADGE = { damping: 12, stiffness: 180, mass: 0.8 };

const AnimatedCircle = Animated.createAnimatedComponent(Circle);

interface AvatarWithTenureProps extends Pick<EditableAvatarProps, 'source' | 'gender' | 'onImageChange' | 'onError'> {
  readonly tenure: Tenure;
  readonly displayName: string;
  readonly size?: number;
  /** How far the page around it is scrolled. */
  readonly scrollY: SharedValue<number>;
  readonly isEditing: boolean;
}

export function AvatarWithTenure({
  tenure,
  displayName,
  size = 140,
  scrollY,
  isEditing,
  onImageChange,
  onError,
  ...look
}: AvatarWithTenureProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { scale, drag } = usePictureZoom(scrollY, isEditing);
  // What lies below moves down as the picture grows.
  const grown = useAnimatedStyle(() => ({
    transform: [{ scale: scale.value }],
    marginBottom: spacing.md + (SIDE * (scale.value - 1)) / 2,
  }));
  const years = tenure.hasRing ? `. ${t('me.memberFor', { count: tenure.years })}` : '';
  const said: ComponentProps<typeof View> = isEditing
    ? {}
    : {
        accessible: true,
        role: 'img',
        'aria-label': t('me.photoOf', { name: displayName }) + years,
        accessibilityHint: t('me.zoomHint'),
      };
  return (
    <Animated.View style={[styles.square, grown]}>
      <GestureDetector gesture={drag}>
        <View {...said} style={styles.square}>
          {tenure.hasRing ? <Ring isPioneer={tenure.isPioneer} /> : null}
          <View>
            <Avatar
              {...look}
              size={size}
              text={displayName}
              {...(isEditing ? { editable: true, onImageChange, onError } : { editable: false })}
            />
          </View>
          {tenure.hasRing ? <Badge years={tenure.years} /> : null}
        </View>
      </GestureDetector>
    </Animated.View>
  );
}

/** Draws itself from the top, clockwise. */
function Ring({ isPioneer }: Pick<Tenure, 'isPioneer'>) {
  const isStill = useReducedMotion();
  const missing = useSharedValue(isStill ? 0 : RING_LENGTH);
  useEffect(() => {
    missing.value = isStill ? 0 : withSpring(0, SPRING_RING);
  }, [missing, isStill]);
  const drawn = useAnimatedProps(() => ({ strokeDashoffset: missing.value }));
  return (
    <View pointerEvents="none" aria-hidden style={StyleSheet.absoluteFill}>
      <Svg width={SIDE} height={SIDE}>
        <Defs>
          <LinearGradient id="pioneerGrad" x1="0" y1="0" x2="1" y2="1">
            {SHINING.map((color, index) => (
              <Stop
                // biome-ignore lint/suspicious/noArrayIndexKey: the colours come twice
                key={index}
                offset={`${Math.round((index / 3) * 100)}%`}
                stopColor={color}
              />
            ))}
          </LinearGradient>
        </Defs>
        <AnimatedCircle
          animatedProps={drawn}
          cx={SIDE / 2}
          cy={SIDE / 2}
          r={RADIUS}
          fill="none"
          stroke={isPioneer ? 'url(#pioneerGrad)' : GOLD}
          strokeWidth={isPioneer ? 3 : 2.5}
          strokeDasharray={[RING_LENGTH, RING_LENGTH]}
          strokeLinecap="round"
          transform={`rotate(-90 ${SIDE / 2} ${SIDE / 2})`}
        />
      </Svg>
    </View>
  );
}

function Badge({ years }: Pick<Tenure, 'years'>) {
  const isStill = useReducedMotion();
  const scale = useSharedValue(isStill ? 1 : BADGE.from);
  const opacity = useSharedValue(isStill ? 1 : 0);
  useEffect(() => {
    scale.value = isStill ? 1 : withDelay(BADGE.delay, withSpring(1, SPRING_BADGE));
    opacity.value = isStill ? 1 : withDelay(BADGE.delay, withTiming(1, { duration: DURATION_FAST }));
  }, [scale, opacity, isStill]);
  const arriving = useAnimatedStyle(() => ({ opacity: opacity.value, transform: [{ scale: scale.value }] }));
  return (
    <Animated.View pointerEvents="none" aria-hidden style={[styles.badge, arriving]}>
      <OrvikText size={years < 10 ? 17 : 14.5} weight="700" color="#2B1D00" allowFontScaling={false}>
        {years}
      </OrvikText>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  square: { width: SIDE, height: SIDE, alignItems: 'center', justifyContent: 'center' },
  badge: {
    position: 'absolute',
    right: 4,
    bottom: 4,
    width: BADGE.size,
    height: BADGE.size,
    borderRadius: BADGE.size / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: GOLD,
    filter: [{ dropShadow: { offsetX: 0, offsetY: 2, standardDeviation: 4, color: 'rgba(0, 0, 0, 0.5)' } }],
  },
});
