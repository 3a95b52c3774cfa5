/** A payment that its person has left open: here they see it, go on with it or end it. */
import { useState } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';
import { Header } from '@/shared/ui/headers/Header';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import type { GivenToContent } from '@/shared/ui/modals/types';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { PaymentResultContent } from './PaymentResultContent';

interface OpenPayment {
  readonly payee?: string;
  readonly total: number;
  readonly currency: string;
  /** Leads to where it can still be paid. */
  readonly showPage?: () => void;
  /** Settles once the server has said what became of it. */
  readonly end: () => Promise<unknown>;
  /** Resolves when it has ended by itself. */
  readonly settled: Promise<unknown>;
}

type ContentProps = Omit<OpenPayment, 'settled'> & Pick<GivenToContent, 'onClose' | 'safeAreaBottomInset'>;

function Content({ payee, total, currency, showPage, end, onClose, safeAreaBottomInset }: ContentProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [isEnding, setEnding] = useState(false);
  const endIt = async () => {
    if (!requireNetwork()) return;
    setEnding(true);
    await end();
    onClose();
  };
  return (
    <View style={{ paddingBottom: safeAreaBottomInset + spacing.lg }}>
      <Header kind="sheet" title={t('payment.recovery.title')} onLeave={onClose} />
      <View style={{ paddingHorizontal: spacing.xl, paddingTop: spacing.sm, gap: spacing.md }}>
        <PaymentResultContent {...{ payee, currency }} totalPrice={total} label={t('bag.paymentOpen')} />
        {showPage ? <OrvikButton size="lg" title={t('payment.request.openAgain')} onPress={showPage} /> : null}
        <OrvikButton
          size="lg"
          variant="outline"
          color="secondary"
          title={t('payment.open.end')}
          loading={isEnding ? {} : null}
          onPress={endIt}
        />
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
