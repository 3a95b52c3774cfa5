/** "Authorise with" and the method's sign, for a button that only holds the money. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { CachedImage } from '@/shared/ui/images/CachedImage';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import type { ColorName } from '@/shared/ui/theme/roles';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { PaymentMethod } from '../methods';
import { getCardBrandIcon, getPaymentMethodIcon, scalePaymentIcon } from '../paymentIcons';

interface AuthorizeWithLabelProps {
  readonly method: Pick<PaymentMethod, 'type' | 'brand' | 'icon'>;
  readonly iconHeight?: number;
  readonly textColor?: ColorName;
}

export function AuthorizeWithLabel({ method, iconHeight = 28, textColor }: AuthorizeWithLabelProps) {
  const { t } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const { type, brand, icon } = method;
  return (
    <View style={[styles.row, { gap: spacing.sm }]}>
      <OrvikText size="title1" weight="600" color={textColor ?? colors.primary.contrastText}>
        {t('payment.authorizeWith')}
      </OrvikText>
      <CachedImage
        source={(type === 'card' && getCardBrandIcon(brand)) || icon}
        placeholder={getPaymentMethodIcon('card')}
        cacheProfile="immutable"
        style={[scalePaymentIcon(iconHeight), { borderRadius: borderRadius.xxs }]}
      />
    </View>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' } });
