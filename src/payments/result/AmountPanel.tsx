/** To whom the money goes, and how much: the same from the choice to the end, at the same place. */
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { type Currency, formatCurrencyDisplay } from '@/core/money/money';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

interface AmountPanelProps {
  /** The shop that is meant, where nobody says its name. */
  readonly payee?: string;
  readonly amount: number;
  readonly currency: Currency;
}

export function AmountPanel({ payee, amount, currency }: AmountPanelProps) {
  const { t, locale } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const panel = {
    padding: spacing.lg,
    gap: spacing.xxs,
    borderRadius: borderRadius.md,
    backgroundColor: applyOpacity(colors.border.secondary, 0.5),
  };
  return (
    <View style={[styles.panel, panel]}>
      <OrvikText size="caption1" color="tertiary" numberOfLines={3} style={styles.text}>
        {`${t('payment.processingPayToLabel')} ${payee || t('payment.request.merchantFallback')}`}
      </OrvikText>
      <OrvikText size="display1" weight="bold" numberOfLines={1} adjustsFontSizeToFit style={styles.amount}>
        {formatCurrencyDisplay(amount, currency, locale)}
      </OrvikText>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { alignItems: 'center' },
  text: { textAlign: 'center' },
  amount: { lineHeight: 38, fontVariant: ['tabular-nums'] },
});
