/** What a sheet shows from the press on "pay" to the end: to whom, how much, and how it goes. */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { type Currency, formatCurrencyDisplay } from '@/core/money/money';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { applyOpacity } from '@/shared/ui/theme/colors';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { primaryMethodOf, type SelectedPayment } from './request';
import { PaymentStatusIcon } from './result/PaymentStatusIcon';

/** From then on people are told that it takes longer. */
const PATIENCE_MS = 30_000;

const RESULT_LABELS = { success: 'payment.paymentSuccessful', fail: 'payment.paymentFailed' } as const;

export interface PaymentResultContentProps {
  /** The payments that were started; none for an order that costs nothing. */
  readonly selectedPayments?: readonly SelectedPayment[];
  /** Where the payments don't say it. */
  readonly payee?: string;
  readonly totalPrice: number;
  readonly currency: Currency;
  /** Undefined as long as it runs. */
  readonly resultStatus?: 'success' | 'fail';
}

export function PaymentResultContent({
  selectedPayments = [],
  payee,
  totalPrice,
  currency,
  resultStatus,
}: PaymentResultContentProps) {
  const { t, locale } = useTranslation();
  const { colors, spacing, borderRadius } = useTheme();
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);

  const method = primaryMethodOf(selectedPayments);
  const receiver = payee || method?.payee || method?.brandInfo?.short || t('payment.request.merchantFallback');
  const runningLabel = isSlow ? 'payment.stillProcessing' : 'payment.processingOrder';
  const panel = {
    padding: spacing.lg,
    gap: spacing.xxs,
    borderRadius: borderRadius.md,
    backgroundColor: applyOpacity(colors.border.secondary, 0.5),
  };
  return (
    <View style={styles.fill}>
      <View style={[styles.centered, panel]}>
        <OrvikText size="caption1" color="tertiary" style={styles.text}>
          {`${t('payment.processingPayToLabel')} ${receiver}`}
        </OrvikText>
        <OrvikText size="display1" weight="bold" numberOfLines={1} adjustsFontSizeToFit style={styles.amount}>
          {formatCurrencyDisplay(totalPrice, currency, locale)}
        </OrvikText>
      </View>
      <View style={[styles.rest, styles.centered, { gap: spacing.md }]}>
        <PaymentStatusIcon result={resultStatus} />
        <OrvikText size="caption2" style={styles.text} accessibilityLiveRegion="polite">
          {t(resultStatus ? RESULT_LABELS[resultStatus] : runningLabel)}
        </OrvikText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  rest: { flex: 1, justifyContent: 'center', minHeight: 96 },
  centered: { alignItems: 'center' },
  text: { textAlign: 'center' },
  amount: { lineHeight: 38, fontVariant: ['tabular-nums'] },
});
