/** The sheet's one button: it names what will be paid. */
import { useTranslation } from '@/core/i18n/useTranslation';
import { formatCurrencyDisplay } from '@/core/money/money';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { useReadingTime } from '@/shared/ui/primitives/tapGuard';
import { AuthorizeWithLabel } from '../authorise/AuthorizeWithLabel';
import { primaryMethodOf } from '../request';
import { PinnedFooter } from './PinnedFooter';
import type { Payment } from './payment';
import { usePaymentView } from './usePaymentView';

interface PayFooterProps {
  readonly payment: Payment;
  /** Where a balance is the only way to pay and doesn't suffice. */
  readonly onTopUp?: () => void;
}

export function PayFooter({ payment, onTopUp }: PayFooterProps) {
  const { t, locale } = useTranslation();
  const { stage, choice, methods, isElsewhere, settingUp } = usePaymentView(payment);
  const main = primaryMethodOf(choice.payments);
  const isRead = useReadingTime(payment.request.config.mustPress === true);

  const button = () => {
    if (stage === 'items') return <OrvikButton size="lg" title={t('bag.checkout')} onPress={payment.showMethods} />;
    const showPage = payment.findPage();
    if (stage === 'paying' && showPage) {
      return <OrvikButton size="lg" title={t('payment.request.openAgain')} onPress={showPage} />;
    }
    if (stage === 'paying' && isElsewhere) {
      const title = t('payment.request.payOtherwise');
      return <OrvikButton size="lg" variant="outline" color="secondary" title={title} onPress={payment.giveUp} />;
    }
    if (stage !== 'choice' && stage !== 'asking') return null;
    if (onTopUp && !choice.isReady) {
      return <OrvikButton size="lg" title={t('machine.actions.topUpNow')} onPress={onTopUp} />;
    }
    if (methods.length === 0 && choice.total > 0) return null;
    const amount = formatCurrencyDisplay(choice.due, payment.currency, locale);
    // There the staff takes the money, later.
    const pay = payment.atCounter ? t('payment.types.manual') : t('payment.payAmount', { amount });
    const paid = choice.total > 0 ? pay : t('payment.confirm');
    const isAuthorised = !payment.isTaken && choice.isReady && main;
    return (
      <OrvikButton
        size="lg"
        title={isAuthorised ? undefined : choice.isReady ? paid : t('payment.selectPaymentMethod')}
        accessibilityLabel={isAuthorised ? `${t('payment.authorizeWith')} ${main.name}` : undefined}
        disabled={!choice.isReady || settingUp !== undefined || !isRead}
        disableAutoDisabledStyle={choice.isReady && settingUp === undefined}
        loading={stage === 'asking' ? {} : undefined}
        onPress={() => payment.pay()}
      >
        {isAuthorised && stage === 'choice' ? <AuthorizeWithLabel method={main} /> : null}
      </OrvikButton>
    );
  };
  return <PinnedFooter>{button()}</PinnedFooter>;
}
