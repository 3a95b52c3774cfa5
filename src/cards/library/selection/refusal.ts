/** Whether a person may get a card; and what they read when they can't, or have it already. */
import { openCard } from '@/cards/openCard';
import type { Qualification } from '@/cards/services/qualification';
import { refusalText } from '@/cards/services/refusals';
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { showErrorDialog } from '@/shared/ui/overlays/showErrorDialog';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

const log = logger('checkCardQualification');

function showProblem(message: TranslationKey): null {
  void showErrorDialog({ message: translate(message) });
  return null;
}

/** For any screen. Null when it can't be found out, which the person has been told. */
export async function checkCardQualification(masterId: string, personId: string): Promise<Qualification | null> {
  if (!hasPartyServices()) {
    log.warn('CardMasterService not available', { masterId });
    return showProblem('err.card_qualification_service_unavailable');
  }
  try {
    return await getPartyServices().cardMasterService.getQualified(masterId, personId);
  } catch (cause) {
    log.warn('Qualification check failed', { masterId }, cause);
    return showProblem('err.card_eligibility_check_failed');
  }
}

export function showQualificationError({ qualified, reasons: [reason] }: Pick<Qualification, 'qualified' | 'reasons'>) {
  if (qualified) return;
  const message = reason ? refusalText(reason) : translate('err.card_not_qualify');
  void showSystemDialog({ title: translate('cardLibrary.notEligibleTitle'), message });
}

/** With the way to the card that stands against another one. */
export function showRefusal(qualification: Qualification): void {
  const { existing, excluded } = qualification;
  const cardId = existing.cardIds[0] ?? excluded?.cardIds[0];
  if (!cardId) {
    showQualificationError(qualification);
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
