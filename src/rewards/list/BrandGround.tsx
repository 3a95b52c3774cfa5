/** The brand's picture behind its stamp cards. It runs out into the colour of the screen, and steps back below them. */
import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle, interpolate, type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { FIXED_POSITION } from '@/shared/ui/theme/layout';

interface BrandGroundProps {
  readonly pictureUrl?: string;
  readonly color: string;
  readonly height: number;
  /** Of what scrolls over it. */
  readonly offset: SharedValue<number>;
  readonly entrance?: AnimatedStyle<ViewStyle>;
}

/** How much of the screen's colour lies over the picture, and where: the title at the top is read on any picture. */
const VEIL = [0.5, 0.5, 0.2, 0.5, 0.8, 1];
const STOPS = [0, 0.15, 0.3, 0.4, 0.6, 0.95] as const;

export function BrandGround({ pictureUrl, color, height, offset, entrance }: BrandGroundProps) {
  // Pulled down it grows, in place of leaving a gap.
  const stretch = useAnimatedStyle(() => ({ height: height + Math.max(0, -offset.value) }));
  const veil = useAnimatedStyle(() => ({ opacity: interpolate(offset.value, [0, height / 3], [0, 0.85], 'clamp') }));
  return (
    <Animated.View pointerEvents="none" aria-hidden style={[styles.ground, stretch]}>
      {pictureUrl ? (
        <Animated.View style={[styles.picture, entrance]}>
          <CachedImage
            source={{ uri: pictureUrl }}
            placeholder={IMAGES.CARD_DEFAULT}
            cacheProfile="immutable"
            style={FIXED_POSITION}
          />
        </Animated.View>
      ) : null}
      <LinearGradient
        colors={VEIL.map((opacity) => applyOpacity(color, opacity)) as [string, string, ...string[]]}
        locations={STOPS}
        style={FIXED_POSITION}
      />
      <Animated.View style={[FIXED_POSITION, { backgroundColor: color }, veil]} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  ground: { position: 'absolute', top: 0, left: 0, right: 0, overflow: 'hidden' },
  // Ends where nothing is seen of it any more: two edges in one place would leave a line.
  picture: { ...FIXED_POSITION, bottom: 2 },
});
