/**
 * Deleting a card begins on a screen above the list, and is seen in the list: its row slides away,
 * and only then the card goes. Without a list that could show it, the card goes at once, since the
 * person has confirmed it.
 */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';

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

/** For as long as somebody is signed in. */
export const followDeletionRequests = (): (() => void) =>
  globalEventEmitter.on(Events.CARD_DELETE_REQUESTED, (request) => (list ?? deleteCard)(request), 'cardDeletion');
