/** The yes to a card that a friend has sent: what comes after it waits until the card is the person's. */
import { toAppError } from '@/core/errors/appError';
import { errMessage } from '@/core/errors/userMessage';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { isConnectionLevelError, shouldAutoDefer } from '@/remote/api/retry';
import { showInfoToast } from '@/shared/ui/overlays/toasts';

const log = logger('acceptSharedCard');

/**
 * "gone" when the friend was quicker to take it back, which the person has read by then; "kept" when the yes waits
 * for the network or the server; "failed" for another try.
 */
export async function acceptSharedCard(cardId: string): Promise<'accepted' | 'gone' | 'kept' | 'failed'> {
  try {
    const { outcome } = await getPartyServices().cardService.acceptCard(cardId);
    return outcome === 'accepted' ? outcome : 'gone';
  } catch (cause) {
    log.warn('The shared card was not accepted', { cardId }, cause);
    const error = toAppError(cause);
    const isKept = shouldAutoDefer(error);
    const later = isConnectionLevelError(error) ? 'sharing.acceptLater' : 'sharing.acceptSoon';
    if (hasPartyServices()) await showInfoToast(isKept ? translate(later) : errMessage(error));
    return isKept ? 'kept' : 'failed';
  }
}
