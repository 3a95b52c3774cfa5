/** The order in which a card shows its tickets: what is needed at the door first. */
import { groupBy } from '@/core/util/groupBy';
import type { Offer } from '@/data/records/offers/offer';
import { calculateTicketState } from '@/data/records/offers/offerState';
import { OFFER_STATUS_PRIORITY, OfferComputedState, OfferState } from '@/data/records/offers/offerVocabulary';

type Time = Date | null | undefined;

const LAST = 99;
/** Of these the latest comes first. */
const PAST: readonly string[] = [OfferComputedState.USED, OfferState.REDEEMED, OfferComputedState.EXPIRED];

const timeOf = (time: Time): number => (time ? time.getTime() : 0) || 0;

export const eventOf = ({ title, startTime, endTime }: Offer): string =>
  JSON.stringify([title ?? '', timeOf(startTime), timeOf(endTime)]);

/** Those who went in together stand together. */
export function visitOf(ticket: Offer): string {
  const redeemed = ticket.when?.redeemed;
  return `${eventOf(ticket)} ${redeemed ? new Date(redeemed).setMinutes(0, 0, 0) : ''}`;
}

function inOrder(one: Offer, other: Offer): number {
  const field = one.startTime && other.startTime ? 'startTime' : 'createdAt';
  return timeOf(one[field]) - timeOf(other[field]);
}

/** Those whose time and the timeframe touch; one without times is there always. */
export const filterOffersByTimeframe = <T extends Pick<Offer, 'startTime' | 'endTime'>>(
  offers: readonly T[],
  { start, end }: { readonly start: Date; readonly end: Date },
): T[] => offers.filter(({ startTime, endTime }) => !(startTime && startTime > end) && !(endTime && endTime < start));

export function groupTickets<Ticket extends Offer>(tickets: readonly Ticket[], now = new Date()): { sorted: Ticket[] } {
  const byState = [...groupBy(tickets, (ticket) => calculateTicketState(ticket, now))];
  const priorityOf = ([state]: [string, Ticket[]]): number => Reflect.get(OFFER_STATUS_PRIORITY, state) ?? LAST;
  const groups = byState.sort((one, other) => priorityOf(one) - priorityOf(other));
  const sorted = groups.flatMap(([state, group]) => {
    const direction = PAST.includes(state) ? -1 : 1;
    const ordered = [...group].sort((one, other) => direction * inOrder(one, other));
    return [...groupBy(ordered, visitOf).values()].flat();
  });
  return { sorted };
}
