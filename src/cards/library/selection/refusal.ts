/** Says why a person can't get a card, or that they have it already. */
import { openCard } from '@/cards/openCard';
import type { Qualification } from '@/cards/services/qualification';
import { refusalText } from '@/cards/services/refusals';
import { translate } from '@/core/i18n/translate';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

export function showRefusal({ existing, excluded, reasons: [reason] }: Qualification): void {
  const cardId = existing.cardIds[0] ?? excluded?.cardIds[0];
  if (!cardId) {
    const message = reason ? refusalText(reason) : translate('err.card_not_qualify');
    void showSystemDialog({ title: translate('cardLibrary.notEligibleTitle'), message });
    return;
  }
  void showSystemDialog({
    title: translate('cardLibrary.alreadyHaveTitle'),
    message: translate('cardLibrary.alreadyHaveMessage'),
    buttons: [
      { title: translate('buttons.later'), style: 'cancel' },
      { title: translate('buttons.view'), onPress: () => openCard(cardId) },
    ],
  });
}
