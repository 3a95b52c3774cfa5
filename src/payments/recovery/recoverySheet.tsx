/** Tells people how a payment ended that no sheet waits for any more: after a restart, or since they closed it. */
import { useEffect } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { SheetContent } from '@/shared/ui/modals/SheetContent';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { PaymentResultContent } from '../result/PaymentResultContent';
import { type ShownState, useShownState } from '../sheet/shownState';
import { OpenPaymentActions, type OpenPaymentWays } from './OpenPaymentActions';

export interface RecoveredPayment {
  readonly correlationId: string;
  readonly totalPrice: number;
  readonly currency: string;
  readonly payee?: string;
  /** Undefined while it is being finished. */
  readonly result?: 'success' | 'fail';
  readonly problem?: string;
  /** Where it says more than whether it is paid. */
  readonly label?: string;
  /** While it waits for the person, who may have thought better of it. */
  readonly ways?: OpenPaymentWays;
}

/** Somebody who comes back to the app has to see what it is about before they can read how it ended. */
const SEEN_MS = { success: 2500, fail: 4000 };

export type RecoveryNews = ShownState<RecoveredPayment>;

type RecoveryProps = { readonly news: RecoveryNews } & Pick<GivenToContent, 'onClose' | 'safeAreaBottomInset'>;

function Recovery({ news, onClose, safeAreaBottomInset }: RecoveryProps) {
  const { t } = useTranslation();
  const { payee, totalPrice, currency, result, problem, label, ways } = useShownState(news);
  useEffect(() => {
    if (!result) return;
    const timer = setTimeout(onClose, SEEN_MS[result]);
    return () => clearTimeout(timer);
  }, [result, onClose]);
  return (
    <SheetContent title={t('payment.recovery.title')} {...{ onClose, safeAreaBottomInset }}>
      <PaymentResultContent {...{ payee, totalPrice, currency, label }} resultStatus={result} explanation={problem} />
      {ways ? <OpenPaymentActions {...ways} /> : null}
    </SheetContent>
  );
}

/** Resolves once it has closed. */
export function showRecovery(news: RecoveryNews): Promise<void> {
  return new Promise((resolve, reject) => {
    ModalManager.showBottomSheet({
      component: Recovery,
      props: { news },
      contentScroll: false,
      hideHandle: true,
      backdropPressBehavior: 'none',
      onClose: resolve,
    }).catch(reject);
  });
}
