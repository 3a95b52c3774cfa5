import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Card } from '@/data/records/cards/card';
import { scanAnything } from './scanAnything';

interface Services {
  readonly eventEmitter: EventBus;
  readonly cardRepository: { findById(id: string): Promise<Card | null | undefined> };
}

/** Opens the scanner for whoever only says that a code is needed, for the card that it is needed for. */
export const followScannerRequests = ({ eventEmitter, cardRepository }: Services): (() => void) =>
  eventEmitter.on(Events.UI_SCANNER_OPEN, async ({ cardId }) => {
    const card = cardId ? await cardRepository.findById(cardId) : null;
    await scanAnything({}, card ? { cardContext: { id: card.id, masterId: card.masterId } } : {});
  });
