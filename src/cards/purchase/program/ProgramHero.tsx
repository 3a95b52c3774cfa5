/** The brand's picture behind the top of the screen, which follows a pull and fades under what is scrolled over it. */
import { LinearGradient } from 'expo-linear-gradient';
import { type LayoutChangeEvent, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  type AnimatedStyle,
  Extrapolation,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
} from 'react-native-reanimated';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_POSITION, FIXED_TOP_POSITION } from '@/shared/ui/theme/layout';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export interface ProgramHeroProps {
  readonly image?: string;
  readonly logo?: string;
  readonly title: string;
  readonly subtitle?: string;
  readonly pictureHeight: number;
  /** What stands on the picture may need more room than usual. */
  readonly height: number;
  readonly scrollY: SharedValue<number>;
  readonly entrance?: AnimatedStyle<ViewStyle>;
  readonly onCaptionLayout: (event: LayoutChangeEvent) => void;
}

const LIFT = 20;
const GONE_AFTER = { caption: 120, subtitle: 80 };

export function ProgramHero({
  image,
  logo,
  title,
  subtitle,
  pictureHeight,
  height,
  scrollY,
  entrance,
  onCaptionLayout,
}: ProgramHeroProps) {
  const { colors, spacing, size } = useTheme();
  const surface = colors.background.primary;
  const stretched = useAnimatedStyle(() => ({ height: pictureHeight + Math.max(0, -scrollY.value) }));
  const fading = useAnimatedStyle(() => {
    const way = [0, GONE_AFTER.caption];
    return {
      opacity: interpolate(scrollY.value, way, [1, 0], Extrapolation.CLAMP),
      transform: [{ translateY: interpolate(scrollY.value, way, [0, -LIFT], Extrapolation.CLAMP) }],
    };
  });
  const badge = {
    width: size.m48,
    height: size.m48,
    borderRadius: size.m24,
    borderColor: surface,
    backgroundColor: colors.background.secondary,
  };
  return (
    <View pointerEvents="none" style={[FIXED_TOP_POSITION, { height }]}>
      <Animated.View style={[styles.picture, stretched, entrance]}>
        <View style={[styles.ground, { backgroundColor: colors.background.brand }]}>
          {image ? <CachedImage source={{ uri: image }} placeholder={null} style={FIXED_POSITION} /> : null}
        </View>
        <LinearGradient
          colors={[applyOpacity(surface, 0), applyOpacity(surface, 0), surface]}
          locations={[0, 0.45, 1]}
          style={styles.veil}
        />
      </Animated.View>
      <Animated.View
        onLayout={onCaptionLayout}
        style={[styles.caption, { gap: spacing.xxs, paddingHorizontal: spacing.xl }, fading]}
      >
        {logo ? <CachedImage source={{ uri: logo }} placeholder={null} style={[styles.badge, badge]} /> : null}
        <OrvikText accessibilityRole="header" size="heading3" numberOfLines={4} style={styles.text}>
          {title}
        </OrvikText>
        {subtitle ? (
          <OrvikText size="body1" color="secondary" numberOfLines={4} style={styles.text}>
            {subtitle}
          </OrvikText>
        ) : null}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({
  picture: { ...FIXED_TOP_POSITION, overflow: 'hidden' },
  // Within the veil on every side: its edges would show as a line on screens with fractions of points.
  ground: { ...FIXED_POSITION, bottom: 1 },
  veil: { ...FIXED_POSITION, left: -1, right: -1 },
  caption: { position: 'absolute', bottom: 0, left: 0, right: 0, alignItems: 'center' },
  badge: { borderWidth: 2 },
  text: { textAlign: 'center' },
});
