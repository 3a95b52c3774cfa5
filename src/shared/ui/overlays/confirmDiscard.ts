import { translate } from '@/core/i18n/translate';
import { showSystemDialog } from './showSystemDialog';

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
