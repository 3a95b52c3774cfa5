/**
 * No screen uses this yet: `TicketScreen.tsx` lays its tickets together by `lists/ticketStacks.ts`.
 * The person's tickets, one by one and by the events that they are for.
 */
import { useTranslation } from '@/core/i18n/useTranslation';
import { useBuilt } from '@/core/util/useBuilt';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind } from '@/data/records/offers/offerVocabulary';
import { groupTicketsByDate } from './lists/ticketDates';
import { groupTicketEvents } from './lists/ticketEvents';
import { useOffers } from './useOffers';

const TICKETS = { kinds: [OfferKind.TICKET] };

export function useTickets() {
  const {
    offers: tickets,
    redeemOffer: redeemTicket,
    refreshOffers: refreshTickets,
    loading,
    error,
  } = useOffers(TICKETS);
  return { tickets, redeemTicket, refreshTickets, loading, error };
}

/** Of all tickets unless some are given. */
export function useTicketEvents(given?: readonly Offer[]) {
  const { tickets, loading, error } = useTickets();
  const shown = given ?? tickets;
  const { currentLanguage } = useTranslation();
  return useBuilt([shown, loading, error, currentLanguage], () => {
    const now = new Date();
    const { upcoming, past } = groupTicketsByDate(shown, now);
    const groupedEvents = { upcoming: groupTicketEvents(upcoming, now), past: groupTicketEvents(past, now) };
    return { groupedEvents, allEvents: [...groupedEvents.upcoming, ...groupedEvents.past], loading, error };
  });
}
