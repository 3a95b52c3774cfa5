/** What a sheet shows from the press on "pay" to the end: to whom, how much, and how it goes. */

import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { Currency } from '@/core/money/money';
import { PaymentMethodType } from '@/settings/capabilities/paymentMethods';
import { Announced } from '@/shared/ui/primitives/Announced';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { primaryMethodOf, type SelectedPayment } from '../request';
import { AmountPanel } from './AmountPanel';
import { PaymentStatusIcon } from './PaymentStatusIcon';

/** From then on people are told that it takes longer. */
export const PATIENCE_MS = 30_000;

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
  /** In place of whether it is paid. */
  readonly label?: string;
  /** Why it failed, or what the person has to do meanwhile. */
  readonly explanation?: string;
}

export function PaymentResultContent({
  selectedPayments = [],
  payee,
  totalPrice,
  currency,
  resultStatus,
  label: given,
  explanation,
}: PaymentResultContentProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);

  const method = primaryMethodOf(selectedPayments);
  const running = isSlow ? 'payment.stillProcessing' : 'payment.processingOrder';
  const label = given ?? t(resultStatus ? RESULT_LABELS[resultStatus] : running);
  const notes = [explanation, resultStatus === 'fail' && t('payment.nothingTaken')];
  return (
    <View style={styles.fill}>
      <AmountPanel payee={payee || method?.payee || method?.brandInfo?.short} amount={totalPrice} currency={currency} />
      <View style={[styles.rest, { gap: spacing.md, paddingVertical: spacing.xl }]}>
        <PaymentStatusIcon result={resultStatus} suppressSuccessSound={method?.type === PaymentMethodType.APPLEPAY} />
        <Announced words={listTexts(label, ...notes)} style={{ gap: spacing.xxs }}>
          <OrvikText size="body2" weight="600" style={styles.text}>
            {label}
          </OrvikText>
          {notes.map((text) =>
            text ? (
              <OrvikText key={text} size="caption1" color="secondary" style={styles.text}>
                {text}
              </OrvikText>
            ) : null,
          )}
        </Announced>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flexGrow: 1 },
  rest: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', minHeight: 96 },
  text: { textAlign: 'center' },
});
