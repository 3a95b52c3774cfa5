import { translate } from '@/core/i18n/translate';
import { getPartyServices } from '@/core/services';
import { EntityType, type Sharing } from '@/data/records/person/sharing';
import { requireNetwork } from '@/remote/network/requireNetwork';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

/** Takes it back from whoever has yet to accept it, if the person means it: then `onBegin` is called first. */
export async function askToTakeBack({ id, sourceType, recipient }: Sharing, onBegin?: () => void): Promise<void> {
  if (!requireNetwork()) return;
  const isCard = sourceType === EntityType.CARD;
  const name = recipient?.name || translate('sharing.fallbackRecipient');
  const choice = await showSystemDialog({
    title: translate('sharing.recallTitle'),
    message: translate(isCard ? 'sharing.recallCardMessage' : 'offer.transfer.recallMessage', { name }),
    buttons: [
      { title: translate('buttons.cancel'), style: 'cancel' },
      { title: translate('sharing.recall'), style: 'destructive' },
    ],
  });
  if (choice !== 1) return;
  onBegin?.();
  const { sharingService } = getPartyServices();
  const { success } = await sharingService.cancelSharing(id);
  if (!success && !sharingService.isOver) await showSystemDialog({ title: translate('sharing.recallFailed') });
}
