import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface EmptyFeedProps {
  readonly isRefreshing: boolean;
  readonly onRefresh: () => unknown;
}

export function EmptyFeed({ isRefreshing, onRefresh }: EmptyFeedProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <View style={[styles.middle, { gap: spacing.sm, padding: spacing.xxl }]}>
      <OrvikText size={64} aria-hidden allowFontScaling={false}>
        📬
      </OrvikText>
      <OrvikText size="heading2" weight="bold" accessibilityRole="header" style={styles.text}>
        {t('discover.emptyTitle')}
      </OrvikText>
      <OrvikText color="secondary" style={styles.text}>
        {t('discover.emptyText')}
      </OrvikText>
      <OrvikButton
        title={t('buttons.refresh')}
        loading={isRefreshing ? {} : null}
        onPress={onRefresh}
        style={{ minWidth: 160, marginTop: spacing.lg }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
