/** The picture of a welcome offer. It drops in and wiggles once, as something one could take. */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { IMAGES } from '@/shared/ui/images/pictures';
import { BENEFIT_ASPECT_RATIO } from '@/shared/ui/theme/layout';
import { DURATION_STANDARD, EASING_SETTLE, EASING_SYMMETRIC } from '@/shared/ui/theme/motion';
import { shadowStyle } from '@/shared/ui/theme/shadows';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

const DROP = 16;
const WIGGLE_AFTER_MS = 650;
const OUT = Easing.out(Easing.quad);

function useDropIn() {
  const presence = useSharedValue(0);
  const angle = useSharedValue(0);
  useEffect(() => {
    presence.value = withTiming(1, { duration: DURATION_STANDARD, easing: EASING_SETTLE });
    angle.value = withDelay(
      WIGGLE_AFTER_MS,
      withSequence(
        withTiming(12, { duration: 160, easing: OUT }),
        withTiming(-5, { duration: 160, easing: EASING_SYMMETRIC }),
        withTiming(6, { duration: 140, easing: EASING_SYMMETRIC }),
        withTiming(-2, { duration: 120, easing: OUT }),
      ),
    );
    return () => {
      cancelAnimation(presence);
      cancelAnimation(angle);
    };
  }, [presence, angle]);
  return useAnimatedStyle(() => ({
    opacity: presence.value,
    transform: [{ translateY: (1 - presence.value) * DROP }, { rotate: `${angle.value}deg` }],
  }));
}

export function OfferPicture({ uri, width }: { readonly uri: string; readonly width: number }) {
  const { borderRadius, shadow } = useTheme();
  const dropIn = useDropIn();
  return (
    <Animated.View style={[{ width, borderRadius: borderRadius.xxs }, shadowStyle(shadow.tertiary), dropIn]}>
      <CachedImage
        source={{ uri }}
        placeholder={IMAGES.OFFER_REWARD_DEFAULT}
        loadingPlaceholder={null}
        cacheProfile="web"
        resizeMode="cover"
        accessible={false}
        style={[styles.picture, { borderRadius: borderRadius.xxs }]}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({ picture: { width: '100%', aspectRatio: BENEFIT_ASPECT_RATIO } });
