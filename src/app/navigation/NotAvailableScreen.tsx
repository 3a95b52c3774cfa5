/** Where links and messages lead that this version of the app knows no screen for, with the way back. */
import { useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { EmptyState } from './EmptyState';

export function NotAvailableScreen() {
  const { t } = useTranslation();
  const { colors, spacing } = useTheme();
  const { bottom } = useSafeAreaInsets();
  const navigation = useNavigation();
  return (
    <View
      style={[
        styles.screen,
        { backgroundColor: colors.background.primary, padding: spacing.xl, paddingBottom: bottom + spacing.xl },
      ]}
    >
      <EmptyState icon="clock-outline" title={t('actions.notYet.title')} text={t('actions.notYet.message')} />
      <OrvikButton title={t('buttons.back')} color="secondary" onPress={() => navigation.goBack()} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 } });
