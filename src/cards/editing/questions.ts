/** What people are asked and told while they fill in or change a card. */
import { AppError } from '@/core/errors/appError';
import { translate } from '@/core/i18n/translate';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

export const showNetworkRequired = (): Promise<number> =>
  showErrorDialog({
    title: translate('err.network_required'),
    message: translate('err.network_offline'),
    buttons: 'ok',
  });

export function showSaveFailure(cause: unknown): Promise<number> {
  if (cause instanceof AppError && !NetworkMonitor.isNetworkAvailable()) return showNetworkRequired();
  return showErrorDialog({ message: translate('err.card_save_failed') });
}

/** True when the person lets go of what they entered. */
export async function confirmDiscard(): Promise<boolean> {
  const answer = await showSystemDialog({
    title: translate('cardEdit.discardDialog.titleUnmanaged'),
    message: translate('cardEdit.discardDialog.messageUnmanaged'),
    buttons: [
      { title: translate('cardEdit.discardDialog.buttonKeepEditing'), style: 'cancel' },
      { title: translate('cardEdit.discardDialog.buttonDiscard'), style: 'destructive' },
    ],
  });
  return answer === 1;
}

export async function confirmDeletion(): Promise<boolean> {
  const answer = await showSystemDialog({
    title: translate('card.delete'),
    message: translate('cardEdit.deleteDialog.message'),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('cardEdit.deleteDialog.confirm'), style: 'destructive' },
    ],
  });
  return answer === 1;
}
