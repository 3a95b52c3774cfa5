/** What somebody can do about a payment that waits for them: go on with it, or end it. */
import { useState } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { OrvikButton } from '@/shared/ui/buttons/OrvikButton';

export interface OpenPaymentWays {
  /** Leads to where it can still be paid. */
  readonly showPage?: () => void;
  /** Settles once the server has said what became of it. */
  readonly end: () => Promise<unknown>;
}

interface OpenPaymentActionsProps extends OpenPaymentWays {
  readonly onEnded?: () => void;
}

export function OpenPaymentActions({ showPage, end, onEnded }: OpenPaymentActionsProps) {
  const { t } = useTranslation();
  const [isEnding, setEnding] = useState(false);
  const endIt = async () => {
    if (!requireNetwork()) return;
    setEnding(true);
    await end();
    onEnded?.();
  };
  return (
    <>
      {showPage ? <OrvikButton size="lg" title={t('payment.request.openAgain')} onPress={showPage} /> : null}
      <OrvikButton
        size="lg"
        variant="outline"
        color="secondary"
        title={t('payment.open.end')}
        loading={isEnding ? {} : null}
        onPress={endIt}
      />
    </>
  );
}
