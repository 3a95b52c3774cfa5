import { StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useKeyboard } from '@/shared/ui/motion/useKeyboard';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface ProfileFooterProps {
  readonly isBusy: boolean;
  readonly background: string;
  readonly onPress: () => Promise<void>;
}

/** The last button of onboarding. It stays above the keyboard. */
export function ProfileFooter({ isBusy, background, onPress }: ProfileFooterProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const { offsetStyle } = useKeyboard({ bottomInset: bottom });
  return (
    <Animated.View
      style={[
        styles.footer,
        { backgroundColor: background, padding: spacing.xl, paddingTop: spacing.md },
        { paddingBottom: (bottom || spacing.md) + spacing.md },
        offsetStyle,
      ]}
    >
      <OrvikButton
        size="lg"
        title={t('reception.profile.submit')}
        loading={isBusy ? {} : null}
        onPress={onPress}
        style={styles.button}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  footer: { alignItems: 'center' },
  button: { width: '100%', maxWidth: 480 },
});
