/** Tells people how a payment ended that no sheet waits for any more: after a restart, or since they closed it. */
import { useEffect } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Header } from '@/shared/ui/headers/Header';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { PaymentResultContent } from '../PaymentResultContent';
import { type ShownState, useShownState } from '../shownState';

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
}

/** Somebody who comes back to the app has to see what it is about before they can read how it ended. */
const SEEN_MS = { success: 2500, fail: 4000 };

export type RecoveryNews = ShownState<RecoveredPayment>;

type RecoveryProps = { readonly news: RecoveryNews } & Pick<GivenToContent, 'onClose' | 'safeAreaBottomInset'>;

function Recovery({ news, onClose, safeAreaBottomInset }: RecoveryProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const { payee, totalPrice, currency, result, problem, label } = useShownState(news);
  useEffect(() => {
    if (!result) return;
    const timer = setTimeout(onClose, SEEN_MS[result]);
    return () => clearTimeout(timer);
  }, [result, onClose]);
  return (
    <View style={{ paddingBottom: safeAreaBottomInset + spacing.lg }}>
      <Header kind="sheet" title={t('payment.recovery.title')} onLeave={onClose} />
      <View style={{ paddingHorizontal: spacing.xl, paddingTop: spacing.sm }}>
        <PaymentResultContent {...{ payee, totalPrice, currency, label }} resultStatus={result} explanation={problem} />
      </View>
    </View>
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
