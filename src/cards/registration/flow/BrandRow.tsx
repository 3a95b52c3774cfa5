/** Whose card it is, above the form: a brand whose name was checked. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { HeaderTitle } from '@/shared/ui/headers/HeaderTitle';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export function BrandRow({ name }: { readonly name: string }) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <View style={[styles.row, { gap: spacing.sm, paddingHorizontal: spacing.xl }]}>
      <View style={styles.name}>
        <HeaderTitle kind="deeper" text={name} />
      </View>
      <View style={[styles.badge, { gap: spacing.xxs }]}>
        <OrvikIcon name="verified" type="material" size="caption2" color="success" />
        <OrvikText size="caption2" weight="bold" color="success">
          {t('card.registration.verified')}
        </OrvikText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  name: { flexShrink: 1 },
  badge: { flexDirection: 'row', alignItems: 'center' },
});
