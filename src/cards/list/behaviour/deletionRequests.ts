/**
 * Deleting a card begins on a screen above the list, and is seen in the list: its row slides away,
 * and only then the card goes. Without a list that could show it, the card goes at once, since the
 * person has confirmed it.
 */
import { getBrandName, getMasterName } from '@/cards/cardNames';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';

const log = logger('cardDeletion');

export interface DeletionRequest {
  readonly cardId: string;
  readonly performDelete: () => Promise<unknown>;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.CARD_DELETE_REQUESTED]: DeletionRequest;
  }
}

type TakeRequest = (request: DeletionRequest) => void;
let list: TakeRequest | null = null;

/** For the list that is mounted; returns the function by which it leaves. */
export function showDeletionsIn(take: TakeRequest): () => void {
  list = take;
  return () => {
    if (list === take) list = null;
  };
}

/** False for a card that stays in the wallet because it could not be deleted. */
export async function deleteCard({ cardId, performDelete }: DeletionRequest): Promise<boolean> {
  try {
    await performDelete();
    return true;
  } catch (cause) {
    log.warn('Card deletion failed', { cardId }, cause);
    return false;
  }
}

/** The person has seen the card go. */
async function tellOfReturn({ cardId }: { readonly cardId: string }): Promise<void> {
  const { cardRepository, cardMasterRepository } = getPartyServices();
  const card = await cardRepository.findById(cardId);
  const master = card && (await cardMasterRepository.findById(card.masterId));
  if (!master) return;
  await showSystemDialog({
    title: translate('card.ended.changed', { name: getMasterName(master) || getBrandName(master) }),
    message: translate('card.ended.changedMessage'),
  });
}

/** For as long as somebody is signed in. */
export function followDeletionRequests(): () => void {
  const stops = [
    globalEventEmitter.on(Events.CARD_DELETE_REQUESTED, (request) => (list ?? deleteCard)(request), 'cardDeletion'),
    globalEventEmitter.on(Events.CARD_DELETE_REFUSED, tellOfReturn),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}
