/** What the card services tell of cards. What only one of their files tells stands there. */
import type { EventSource } from '@/core/events/bus';
import type { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';

interface OfCard {
  cardId: string;
}
interface OfNewCard extends OfCard {
  masterId: string;
  personId: string;
}

declare module '@/core/events/bus' {
  interface EventPayloads {
    /** The person has a new card, or has registered one. */
    [Events.CARD_REGISTER]: OfNewCard & { state?: string; source: EventSource };
    [Events.CARD_REGISTRATION_FAILED]: Partial<OfNewCard> & { errorCode: string; errorMessage: string };
    [Events.CARD_ACCEPT]: OfCard;
    [Events.CARD_DECLINE]: OfCard;
    [Events.CARD_NOTIFIED]: OfCard & { notifiedAt: string };
    /** Without credentials, which never leave the secure store by an event. */
    [Events.CARD_UPDATE]: OfCard & { changes: PlainObject };
    [Events.CARD_DELETE]: OfNewCard;
  }
}
