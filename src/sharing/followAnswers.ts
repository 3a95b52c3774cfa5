/** Hears what the person has answered to friends' cards, once the server has it. */
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';

const log = logger('followAnswers');

export function followAnswers(services: PartyServices): () => void {
  const note = (answer: 'accepted' | 'declined') => (card: { cardId: string }) =>
    void services.sharingService
      .noteAnswer(card.cardId, answer)
      .catch((cause: unknown) => log.warn('The answer was not noted', card, cause));
  const stops = [
    services.eventEmitter.on(Events.CARD_ACCEPT, note('accepted')),
    services.eventEmitter.on(Events.CARD_DECLINE, note('declined')),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}
