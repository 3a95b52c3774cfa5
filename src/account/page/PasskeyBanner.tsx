/** Invites people to make a passkey. */
import { StyleSheet, View } from 'react-native';
import { feel } from '@/core/events/feel';
import { useTranslation } from '@/core/i18n/useTranslation';
import { edge } from '@/platform/ownColors';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export function PasskeyBanner({ onSetup }: { readonly onSetup: () => unknown }) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const press = () => {
    feel('selection', 'passkey_banner_setup');
    return onSetup();
  };
  return (
    <View
      style={[
        styles.row,
        edge,
        { gap: spacing.md, padding: spacing.lg },
        { borderRadius: borderRadius.xl, backgroundColor: colors.background.grouped },
      ]}
    >
      <OrvikIcon name="key" type="material" size="heading4" color="brand" aria-hidden />
      <View style={styles.words}>
        <OrvikText weight="bold">{t('passkey.bannerTitle')}</OrvikText>
        <OrvikText size="caption2" color="secondary">
          {t('passkey.bannerMessage')}
        </OrvikText>
      </View>
      <OrvikButton
        size="sm"
        title={t('passkey.bannerButton')}
        accessibilityLabel={t('passkey.bannerMessage')}
        onPress={press}
        style={styles.button}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  // On a small phone the button goes below the words.
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  words: { flexGrow: 1, flexShrink: 1, flexBasis: 140 },
  button: { marginLeft: 'auto' },
});
