/** What is announced of flights. */
import type { Events } from '@/core/events/catalogue';

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.UI_MORPH_STARTED]: { cardId: string; direction: 'forward' | 'backward' };
    [Events.UI_MORPH_COMPLETED]: { cardId: string };
  }
}

/** The do-not-disturb context that is held during a flight; its `DND_RELEASED` tells that the flight has ended. */
export const MORPH_DND_CONTEXT = 'sharedElement';
