/** Says that nobody is there to hand the order out, and from when on somebody is. */
import { translate } from '@/core/i18n/translate';
import { parseValueToDate } from '@/core/time/dateValues';
import { getText } from '@/core/util/objects';
import { getOpeningStatusText, STATUS } from '@/places/openingHours';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';

export async function tellOfClosedPlace(closed: unknown): Promise<void> {
  const nextOpenTime = parseValueToDate(getText(closed, 'nextOpenTime')) ?? undefined;
  const opening = nextOpenTime && getOpeningStatusText({ status: STATUS.CLOSED, isOpen: false, nextOpenTime });
  const message = opening ? translate(opening.key, opening.params) : translate('bag.placeClosedMessage');
  await showErrorDialog({ title: translate('bag.placeClosedTitle'), message, buttons: 'ok' });
}
