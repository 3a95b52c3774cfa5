/** What the server has to say of cards that were deleted here. */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Row } from '@/data/records/base/rows';
import type { SyncReply } from '../engine/transport';
import type { Change } from './modelConfig';

/**
 * Another phone has paid for the card or accepted it meanwhile, and this one didn't know when its person deleted it:
 * the server keeps the card, and it is in the wallet again.
 */
export function announceKeptCards({ objects }: SyncReply, uploaded: readonly Change[]): void {
  const deleted = new Set(uploaded.filter(({ deletedAt }) => deletedAt).map(({ id }) => id));
  const isKept = ({ id, deletedAt }: Row) => deleted.has(String(id)) && !deletedAt;
  for (const { id } of objects.filter(isKept)) {
    globalEventEmitter.emit(Events.CARD_DELETE_REFUSED, { cardId: String(id) }, 'cardSync');
  }
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.CARD_DELETE_REFUSED]: { cardId: string };
  }
}
