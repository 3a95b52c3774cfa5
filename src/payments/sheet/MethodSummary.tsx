/** With what is paid, in a header: the signs of the methods and, where it says something, a name. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { HeaderTitle } from '@/shared/ui/headers/HeaderTitle';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { getPaymentMethodIcon, pictureOfMethod, scalePaymentIcon } from '../paymentIcons';
import type { SelectedPayment } from '../request';
import { getKnownName } from '../selection/displayLabel';

const ICON = scalePaymentIcon(28);
const MOST_ICONS = 6;

export function MethodSummary({ payments }: { readonly payments: readonly SelectedPayment[] }) {
  const { t } = useTranslation();
  const { spacing, borderRadius } = useTheme();
  const shown = payments.length > MOST_ICONS ? payments.slice(0, MOST_ICONS - 1) : payments;
  const [only] = payments;
  const combined = payments.length < 4 ? t('payment.request.combined') : '';
  return (
    <View style={[styles.row, { gap: spacing.sm }]}>
      {shown.map(({ method }) => (
        <CachedImage
          key={method.key}
          source={pictureOfMethod(method)}
          placeholder={getPaymentMethodIcon(method.type)}
          cacheProfile="immutable"
          style={[ICON, { borderRadius: borderRadius.xxs }]}
        />
      ))}
      {shown.length < payments.length ? (
        <OrvikText weight="600">{`+${payments.length - shown.length}`}</OrvikText>
      ) : null}
      <View style={styles.name}>
        <HeaderTitle kind="sheet" text={only && payments.length === 1 ? getKnownName(only.method) : combined} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  name: { flexShrink: 1 },
});
