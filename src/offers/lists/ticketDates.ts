import type { Offer } from '@/data/records/offers/offer';
import { calculateTicketState } from '@/data/records/offers/offerState';
import { OfferComputedState, type OfferDisplayState, OfferState } from '@/data/records/offers/offerVocabulary';
import { groupTickets } from './ticketOrder';

/** Whatever day they began: a festival is not over on its second day. */
const GOING_ON: readonly OfferDisplayState[] = [
  OfferComputedState.TOCHECKIN,
  OfferComputedState.INPROGRESS,
  OfferComputedState.CHECKEDIN,
];
const OVER: readonly OfferDisplayState[] = [OfferComputedState.EXPIRED, OfferComputedState.USED, OfferState.REDEEMED];

const dateOf = ({ startTime, createdAt }: Offer): number => (startTime ?? createdAt)?.getTime() ?? 0;

function isPast(ticket: Offer, now: Date): boolean {
  const state = calculateTicketState(ticket, now);
  if (GOING_ON.includes(state)) return false;
  return OVER.includes(state) || (dateOf(ticket) || now.getTime()) < new Date(now).setHours(0, 0, 0, 0);
}

export function groupTicketsByDate<Ticket extends Offer>(tickets: readonly Ticket[], now = new Date()) {
  const { sorted } = groupTickets(tickets, now);
  return {
    sorted,
    upcoming: sorted.filter((ticket) => !isPast(ticket, now)).sort((one, other) => dateOf(one) - dateOf(other)),
    past: sorted.filter((ticket) => isPast(ticket, now)),
  };
}
