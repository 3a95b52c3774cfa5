import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** In place of stamp cards, where there are none. */
export function Nothing() {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <View style={[styles.nothing, { gap: spacing.sm, padding: spacing.xl }]}>
      <OrvikText size="title2" weight="bold" style={styles.centred}>
        {t('rewards.listScreen.emptyTitle')}
      </OrvikText>
      <OrvikText size="body2" color="secondary" style={styles.centred}>
        {t('rewards.listScreen.emptyMessage')}
      </OrvikText>
    </View>
  );
}

const styles = StyleSheet.create({
  nothing: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
