/** What is told of cards on floors below the one that owns them: replies of the server bring cards, too. */
import type { Events } from '@/core/events/catalogue';
import type { Card } from './card';

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.CARD_CREATED]: Pick<Card, 'personId' | 'masterId'> & {
      cardId?: string;
      state?: string;
      /** The person is on the way to the card already and needs no word of it. */
      skipEngage?: boolean;
    };
    /** Links to the person's own picture run out, and come anew. */
    [Events.CARD_IMAGE_URL_REFRESHED]: {
      imageId: string;
      urls: { front?: string; raw?: string; original?: string; thumbnail?: string };
    };
  }
}
