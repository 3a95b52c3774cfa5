/** Every screen above the tabs that is not built yet, with the way back. */
import { useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { EmptyState } from './EmptyState';

export function ComingScreen() {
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
