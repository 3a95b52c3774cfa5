/** A payment that its person has left open: here they see it, go on with it or end it. */
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { Header } from '@/shared/ui/headers/Header';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { OpenPaymentActions, type OpenPaymentWays } from './recovery/OpenPaymentActions';
import { PaymentResultContent } from './result/PaymentResultContent';

interface OpenPayment extends OpenPaymentWays {
  readonly payee?: string;
  readonly total: number;
  readonly currency: string;
  /** Resolves when it has ended by itself. */
  readonly settled: Promise<unknown>;
}

type ContentProps = Omit<OpenPayment, 'settled'> & Pick<GivenToContent, 'onClose' | 'safeAreaBottomInset'>;

function Content({ payee, total, currency, showPage, end, onClose, safeAreaBottomInset }: ContentProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  return (
    <View style={{ paddingBottom: safeAreaBottomInset + spacing.lg }}>
      <Header kind="sheet" title={t('payment.recovery.title')} onLeave={onClose} />
      <View style={{ paddingHorizontal: spacing.xl, paddingTop: spacing.sm, gap: spacing.md }}>
        <PaymentResultContent {...{ payee, currency }} totalPrice={total} label={t('bag.paymentOpen')} />
        <OpenPaymentActions {...{ showPage, end }} onEnded={onClose} />
      </View>
    </View>
  );
}

/** Resolves once it has closed. */
export function showOpenPayment({ settled, ...payment }: OpenPayment): Promise<void> {
  return new Promise((resolve, reject) => {
    ModalManager.showBottomSheet({
      component: Content,
      props: payment,
      contentScroll: false,
      hideHandle: true,
      onClose: resolve,
    }).then((id) => settled.then(() => ModalManager.hideBottomSheet(id)), reject);
  });
}
