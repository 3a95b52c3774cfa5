/**
 * In place of screens that this version of the app doesn't have, and of those that codes, links and brands' pages may not
 * open, with the way back.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export function NotAvailableScreen() {
  const { t } = useTranslation();
  const { colors, spacing, size } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const navigation = useNavigation();
  const { isRefused } = (useRoute().params ?? {}) as { readonly isRefused?: boolean };
  const reason = isRefused ? 'notFromOutside' : 'notYet';
  const disc = { width: size.m96, height: size.m96, borderRadius: size.m48, marginBottom: spacing.sm };
  return (
    <View
      style={[
        styles.screen,
        { backgroundColor: colors.background.primary, padding: spacing.xl, paddingBottom: bottom + spacing.xl },
      ]}
    >
      <View style={[styles.middle, { gap: spacing.sm }]}>
        <View style={[styles.disc, disc, { backgroundColor: colors.background.grouped }]}>
          <OrvikIcon
            name={isRefused ? 'lock-closed-outline' : 'clock-outline'}
            size="display3"
            color="secondary"
            accessible={false}
          />
        </View>
        <OrvikText size="title2" weight="bold" accessibilityRole="header" style={styles.text}>
          {t(`actions.${reason}.title`)}
        </OrvikText>
        <OrvikText color="secondary" style={styles.text}>
          {t(`actions.${reason}.message`)}
        </OrvikText>
      </View>
      <OrvikButton title={t('buttons.back')} color="secondary" onPress={() => navigation.goBack()} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  disc: { alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
