/**
 * No screen uses this yet: those of one event are laid together in `ticketStacks.ts`.
 * The tickets of one event as one thing, for whoever lists events in place of seats.
 */
import { groupBy } from '@/core/util/groupBy';
import { getText } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { calculateTicketState } from '@/data/records/offers/offerState';
import type { OfferDisplayState } from '@/data/records/offers/offerVocabulary';
import { selectOfferListImageUrl } from '@/data/records/pictures';
import { offerName } from '../offerNames';
import { visitOf } from './ticketOrder';

export interface TicketEvent {
  readonly id: string;
  readonly title: string;
  readonly startTime: Date;
  readonly endTime: Date | null;
  readonly imageUrl?: string;
  /** Its short address. */
  readonly venue?: string;
  readonly tickets: readonly Offer[];
  readonly primaryStatus: OfferDisplayState;
  readonly ticketCount: number;
}

/** In the order of the tickets, each event where its first one was. */
export function groupTicketEvents(tickets: readonly Offer[], now = new Date()): TicketEvent[] {
  return [...groupBy(tickets, visitOf).values()].flatMap((ofEvent) => {
    const [first] = ofEvent;
    if (!first) return [];
    const { title, startTime, endTime, venue } = first;
    return {
      id: `${title || 'untitled'}-${startTime?.getTime() ?? 0}`,
      title: offerName(first),
      startTime: startTime ?? now,
      endTime,
      imageUrl: selectOfferListImageUrl(first),
      venue: getText(venue, 'shortAddress'),
      tickets: ofEvent,
      primaryStatus: calculateTicketState(first, now),
      ticketCount: ofEvent.length,
    };
  });
}
