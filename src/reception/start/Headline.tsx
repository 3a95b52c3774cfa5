/** The logo and what the app is for. Both step back when the keyboard needs the room. */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  interpolate,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useWindowSize } from '@/platform/windowSize';
import { AppLogo } from '@/shared/ui/logo/AppLogo';
import { useKeyboardOffset } from '@/shared/ui/modals/useKeyboardOffset';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { isPasskeyAuthPending } from '../passkey/signIn';
import { INK } from './AmberScreen';
import { useSmallWindow } from './useSmallWindow';

const LOGO_SIZE = 88;
/** Heights of the room above the keyboard: all of it is shown, or as little as can still be read. */
const [AMPLE, TIGHT] = [540, 350];
const LEAST_SCALE = 0.45;
/** Smaller than that the smaller line can't be read, and goes. */
const LEGIBLE = 0.7;

const ENTRANCE = { damping: 18, mass: 0.8, stiffness: 100 };
const BELOW = 60;

/** The logo rises into its place, unless the screen is about to go again. */
function useLogoEntrance() {
  const offset = useSharedValue(isPasskeyAuthPending() ? 0 : BELOW);
  useEffect(() => {
    offset.value = withSpring(0, ENTRANCE);
    return () => cancelAnimation(offset);
  }, [offset]);
  return useAnimatedStyle(() => ({ transform: [{ translateY: offset.value }] }));
}

export function Headline() {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { height } = useWindowSize();
  const { isNarrow } = useSmallWindow();
  const keyboard = useKeyboardOffset();
  const entrance = useLogoEntrance();
  const [fullHeight, setFullHeight] = useState(0);
  const scale = useDerivedValue(() => interpolate(height - keyboard.value, [TIGHT, AMPLE], [LEAST_SCALE, 1], 'clamp'));
  const room = useAnimatedStyle(() => (fullHeight > 0 ? { height: fullHeight * scale.value } : {}));
  const shrunk = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  const legible = useAnimatedStyle(() => ({ opacity: scale.value < LEGIBLE ? 0 : 1 }));
  return (
    <Animated.View style={room}>
      <Animated.View
        onLayout={({ nativeEvent }) => setFullHeight(nativeEvent.layout.height)}
        style={[styles.content, { gap: spacing.lg, paddingTop: spacing.xxl, paddingBottom: spacing.xl }, shrunk]}
      >
        <Animated.View accessible={false} aria-hidden style={entrance}>
          <AppLogo variant="white" size={LOGO_SIZE} />
        </Animated.View>
        <View style={{ gap: spacing.sm }}>
          <OrvikText
            size={isNarrow ? 'heading4' : 'display1'}
            color={INK}
            accessibilityRole="header"
            style={styles.title}
          >
            {t('auth.value')}
          </OrvikText>
          <Animated.View style={legible}>
            <OrvikText size="title1" color={INK} style={styles.title}>
              {t('reception.start.subtitle')}
            </OrvikText>
          </Animated.View>
        </View>
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center', transformOrigin: 'top' },
  title: { textAlign: 'center' },
});
