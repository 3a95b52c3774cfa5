import { toCard } from '@/actions/routes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';

/** There at once: the card that is opened flies there by itself, or stands where the person has just been. */
export const openCard = (cardId: string): void =>
  globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, toCard(cardId), 'openCard');
