import { toCard } from '@/actions/routes';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { CardHints } from './list/routes';

/** There at once: the card that is opened flies there by itself, or stands where the person has just been. */
export const openCard = (cardId: string, hints?: CardHints): void =>
  globalEventEmitter.emit(Events.NAVIGATION_REQUESTED, toCard(cardId, hints), 'openCard');
