/** Says that nobody is there to hand the order out, and from when on somebody is. */
import { translate } from '@/core/i18n/translate';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { openingWords } from '../service/presence';

export async function tellOfClosedPlace(closed: unknown): Promise<void> {
  const message = openingWords(closed) ?? translate('bag.placeClosedMessage');
  await showErrorDialog({ title: translate('bag.placeClosedTitle'), message, buttons: 'ok' });
}
