/** The logo and what the app is for. Both step back when the keyboard needs the room. */
import { useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { interpolate, useAnimatedStyle, useDerivedValue } from 'react-native-reanimated';
import { useTranslation } from '@/core/i18n/useTranslation';
import { AppLogo } from '@/shared/ui/logo/AppLogo';
import { useKeyboardOffset } from '@/shared/ui/modals/useKeyboardOffset';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { INK } from '../AmberScreen';

const LOGO_SIZE = 88;
/** Heights of the room above the keyboard: all of it is shown, or as little as can still be read. */
const [AMPLE, TIGHT] = [540, 350];
const LEAST_SCALE = 0.45;

export function Headline() {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { height } = useWindowDimensions();
  const keyboard = useKeyboardOffset();
  const [fullHeight, setFullHeight] = useState(0);
  const scale = useDerivedValue(() => interpolate(height - keyboard.value, [TIGHT, AMPLE], [LEAST_SCALE, 1], 'clamp'));
  const room = useAnimatedStyle(() => (fullHeight > 0 ? { height: fullHeight * scale.value } : {}));
  const shrunk = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return (
    <Animated.View style={room}>
      <Animated.View
        onLayout={({ nativeEvent }) => setFullHeight(nativeEvent.layout.height)}
        style={[styles.content, { gap: spacing.lg, paddingTop: spacing.xxl, paddingBottom: spacing.xl }, shrunk]}
      >
        <View accessible={false} aria-hidden>
          <AppLogo variant="white" size={LOGO_SIZE} />
        </View>
        <OrvikText size="display1" color={INK} accessibilityRole="header" style={styles.title}>
          {t('auth.value')}
        </OrvikText>
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  content: { alignItems: 'center', transformOrigin: 'top' },
  title: { textAlign: 'center' },
});
