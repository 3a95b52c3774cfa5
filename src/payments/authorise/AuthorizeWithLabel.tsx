/** "Authorise with" and the method's sign, for a button that only holds the money. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { toReadablePair } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { PaymentMethod } from '../methods';
import { getPaymentMethodIcon, pictureOfMethod, scalePaymentIcon } from '../paymentIcons';

const ICON = scalePaymentIcon(28);

interface AuthorizeWithLabelProps {
  readonly method: Pick<PaymentMethod, 'type' | 'brand' | 'icon'>;
}

export function AuthorizeWithLabel({ method }: AuthorizeWithLabelProps) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  return (
    <View style={[styles.row, { gap: spacing.sm }]}>
      <OrvikText
        size="title1"
        weight="600"
        color={toReadablePair(colors.primary.main, colors.primary.contrastText).onFill}
      >
        {t('payment.authorizeWith')}
      </OrvikText>
      <CachedImage
        source={pictureOfMethod(method)}
        placeholder={getPaymentMethodIcon('card')}
        cacheProfile="immutable"
        style={[ICON, { borderRadius: borderRadius.xxs }]}
      />
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' } });
