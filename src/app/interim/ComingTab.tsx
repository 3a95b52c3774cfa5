/** Discover, until it is built. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useTabBar } from '@/shared/ui/tabBar/useTabBar';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { EmptyState } from './EmptyState';

export function ComingTab() {
  const { t } = useTranslation();
  const { bottomPadding } = useTabBar();
  const backgroundColor = useTheme().colors.background.primary;
  return (
    <View style={[styles.screen, { backgroundColor, paddingBottom: bottomPadding }]}>
      <EmptyState icon="orvik-heart-outline" title={t('discover.empty')} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
