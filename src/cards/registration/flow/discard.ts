import { translate } from '@/core/i18n/translate';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

const STAY = 0;

/** Resolves with 0 when the person stays. */
export const askToFinishLater = (): Promise<number> =>
  showSystemDialog({
    title: translate('cardEdit.discardDialog.titleManaged'),
    message: translate('cardEdit.discardDialog.messageManaged'),
    buttons: [
      // The way back out of the question, too: it must lose nothing.
      { title: translate('cardEdit.discardDialog.buttonKeepEditing'), style: 'cancel' },
      { title: translate('cardEdit.discardDialog.buttonLater') },
    ],
  });

export async function canCloseRegistrationForm(question: {
  readonly isDirty: boolean;
  readonly hasImageChange: boolean;
  readonly confirmDiscard: () => Promise<number>;
}): Promise<boolean> {
  if (!question.isDirty && !question.hasImageChange) return true;
  return (await question.confirmDiscard()) !== STAY;
}
