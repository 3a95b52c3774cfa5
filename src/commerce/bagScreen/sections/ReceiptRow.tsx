import { useTranslation } from '@/core/i18n/useTranslation';
import { SwipeableRow } from '@/shared/ui/lists/SwipeableRow';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { SectionRow } from '../SectionRow';
import { askForReceipt, getReceiptFormatLabel, RECEIPT } from './receipt';
import type { SectionProps } from './section';

/** For bags that come with an invoice. */
export function ReceiptRow({ bag, bags, cardId, refresh, disabled }: SectionProps) {
  const { t } = useTranslation();
  const taxId = bag.receipt?.taxId;
  const change = async () => {
    try {
      if (await askForReceipt(bags, bag)) await refresh();
    } catch {
      await showErrorDialog({ message: t('bag.receiptSaveFailed'), buttons: 'ok' });
    }
  };
  const remove = async () => {
    try {
      await bags.setReceipt(cardId, bag.name, null);
      await refresh();
    } catch (cause) {
      void showErrorDialog({ message: t('bag.receiptRemoveFailed'), buttons: 'ok' });
      // The row grows back.
      throw cause;
    }
  };
  if (!taxId) return <SectionRow title={t('bag.addReceiptInfo')} disabled={disabled} onPress={change} />;
  return (
    <SwipeableRow name={t('bag.receipt')} onDelete={remove} enabled={!disabled}>
      <SectionRow
        icon={RECEIPT}
        title={t(getReceiptFormatLabel(taxId))}
        lines={[taxId]}
        disabled={disabled}
        onPress={change}
      />
    </SwipeableRow>
  );
}
