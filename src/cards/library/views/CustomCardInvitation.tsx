import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

/** For people whose brand is not in the library. */
export function CustomCardInvitation({ onPress }: { readonly onPress: () => void }) {
  const { t } = useTranslation();
  const { spacing, fontSize } = useTheme();
  return (
    <View style={[styles.column, { gap: spacing.lg, marginVertical: spacing.xl, paddingHorizontal: spacing.xl }]}>
      <OrvikText size="body2" color="secondary" style={styles.question}>
        {t('card.cantFind')}
      </OrvikText>
      <OrvikButton
        variant="outline"
        size="lg"
        icon={{ name: 'add', type: 'material' }}
        title={t('card.addCustomCard')}
        titleStyle={{ fontSize: fontSize.title1 }}
        onPress={onPress}
      />
    </View>
  );
}

const styles = StyleSheet.create({ column: { alignItems: 'center' }, question: { textAlign: 'center' } });
