import { StepComponent } from '@/cards/detail/steps/StepComponent';
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';

interface PaymentStepProps {
  readonly totalPrice: number;
  readonly currency: string;
  /** Resolves when nothing can be charged any more; until then the button takes no further press. */
  readonly onPayment: () => unknown;
}

/** Stands below a card that has to be paid for before it can be used. */
export function PaymentStep({ totalPrice, currency, onPayment }: PaymentStepProps) {
  const { t, locale } = useTranslation();
  const amount = formatCurrencyDisplay(totalPrice, currency, locale);
  const title = totalPrice === 0 ? t('card.steps.payment.activateNow') : t('payment.payAmount', { amount });
  return (
    <StepComponent
      title={t('card.steps.payment.title')}
      message={t('card.steps.payment.message')}
      buttons={[{ title, onPress: onPayment }]}
    />
  );
}
