/** Tickets of one event lie on each other as long as they can be used, and can be spread out. */

import { groupBy } from '@/core/util/groupBy';
import type { Offer } from '@/data/records/offers/offer';
import { calculateTicketState } from '@/data/records/offers/offerState';
import { OfferComputedState, type OfferDisplayState, OfferState } from '@/data/records/offers/offerVocabulary';
import { type Page, pageOf } from './pages';
import { eventOf } from './ticketOrder';

export interface TicketPage extends Page {
  /** The same for all tickets of an event. */
  readonly event: string;
  /** Who has these may check them in together. */
  readonly groupCheckin: boolean;
  /** Its place in a stack that is spread out, from 1. */
  readonly spread?: { readonly index: number; readonly total: number };
}

const USABLE: readonly OfferDisplayState[] = [
  OfferState.ACTIVE,
  OfferComputedState.TOCHECKIN,
  OfferComputedState.INPROGRESS,
  OfferComputedState.UPCOMING,
  OfferComputedState.SCHEDULED,
];

export const isUnused = (ticket: Offer, now = new Date()): boolean =>
  USABLE.includes(calculateTicketState(ticket, now));

/**
 * In the order of the tickets, each stack where its first one was. The stacks of the events in `spread`
 * are laid side by side.
 */
export function stackTickets(tickets: readonly Offer[], now: Date, spread: readonly string[] = []): TicketPage[] {
  const stacks = groupBy(tickets, (ticket) => (isUnused(ticket, now) ? eventOf(ticket) : ticket.id));
  return [...stacks.values()].flatMap((members) => {
    const [first] = members;
    if (!first) return [];
    const event = eventOf(first);
    const shared = { event, groupCheckin: first.options?.groupCheckin === true };
    if (members.length < 2 || !spread.includes(event)) return { ...pageOf(members), ...shared };
    const total = members.length;
    return members.map((ticket, place) => ({ ...pageOf([ticket]), ...shared, spread: { index: place + 1, total } }));
  });
}

/**
 * Where the next one for the event goes in after somebody else: with the same ticket as long as it lets people in,
 * else with another one. Without any the page stays as it is, for nobody wants to see the ticket of another film now.
 */
export function pageOfNext(
  pages: readonly TicketPage[],
  index: number,
  event: string,
  isOpen: (id: string) => boolean,
): number {
  const open = pages.flatMap((page, place) => (page.event === event && isOpen(page.id) ? place : []));
  return open.find((place) => place >= index) ?? open[0] ?? index;
}
