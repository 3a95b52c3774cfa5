import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { EntityType, type Sharing } from '@/data/records/person/sharing';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

/** Takes a card back from whoever has yet to accept it, if the person means it. */
export async function askToTakeBack(cardId: string, { id, recipient }: Sharing): Promise<void> {
  if (!requireNetwork()) return;
  const name = recipient?.name || translate('sharing.fallbackRecipient');
  const choice = await showSystemDialog({
    title: translate('sharing.recallTitle'),
    message: translate('sharing.recallCardMessage', { name }),
    buttons: [{ title: translate('buttons.cancel'), style: 'cancel' }, { title: translate('buttons.confirm') }],
  });
  if (choice !== 1) return;
  const isBack = await getPartyServices().sharingService.takeBack({ type: EntityType.CARD, id: cardId }, id);
  if (!isBack) await showSystemDialog({ title: translate('sharing.recallFailed') });
}
