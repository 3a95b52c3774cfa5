/** What an offer or a ticket shows at a given time. The stored state alone says little about it. */
import { isAhead, isOn, isOver } from '@/core/time/period';
import { readTime } from '@/core/time/readTime';
import { OfferComputedState, type OfferDisplayState, OfferKind, OfferState } from './offerVocabulary';

type Time = Date | null | undefined;

/** From when to when the holder of a ticket may check in: times or date texts, both ends included. */
export interface CheckinWindow {
  startTime?: Date | string | number | null;
  endTime?: Date | string | number | null;
}

/** What the rules read, of a record or a plain copy of one. */
export interface OfferFacts {
  kind?: string | null;
  state?: string | null;
  when?: { redeemed?: Time; authorized?: Time } | null;
  redemption?: { remain?: number | null; limit?: number | null } | null;
  activeTime?: Time;
  startTime?: Time;
  endTime?: Time;
  checkin?: CheckinWindow | null;
}

/** Stored states that no counter and no time changes. */
const SETTLED: Readonly<Record<string, OfferDisplayState>> = {
  [OfferState.TRANSFERRED]: OfferState.TRANSFERRED,
  [OfferState.FULLY_REDEEMED]: OfferState.FULLY_REDEEMED,
  [OfferState.CANCELLED]: OfferState.CANCELLED,
  [OfferState.AUTHORIZED]: OfferState.REDEEMED,
  [OfferState.PENDING]: OfferState.PENDING,
};

/** A checkout takes nothing off for these. */
const SPENT: ReadonlyArray<string | null | undefined> = [
  OfferState.TRANSFERRING,
  OfferState.TRANSFERRED,
  OfferState.CANCELLED,
  OfferState.REDEEMED,
  OfferState.FULLY_REDEEMED,
  OfferState.AUTHORIZED,
];

/** One that nobody counts can be used for ever. */
export function hasUsesLeft({ redemption }: OfferFacts): boolean {
  const { remain = null, limit = null } = redemption ?? {};
  return remain === null ? limit === null : remain > 0;
}

/** Makes an order cheaper, or pays for it, at this moment. A friend's gift does, too: to use it is the yes to it. */
export function isSpendable(offer: OfferFacts, now: Date): boolean {
  const { state, when, startTime, endTime } = offer;
  return (
    isOn({ startTime, endTime }, now) &&
    !SPENT.includes(state) &&
    (!(when?.authorized || when?.redeemed) || hasUsesLeft(offer))
  );
}

export const isValidOfferState = (value: unknown): value is OfferState =>
  (Object.values(OfferState) as unknown[]).includes(value);

function isUsedUp({ when, redemption }: OfferFacts): boolean {
  const remain = redemption?.remain ?? null;
  const limit = redemption?.limit ?? null;
  if (remain !== null && remain < 1 && when?.redeemed) return true;
  // An authorised offer stays open while it has uses left, or when nobody counts them.
  const isOpen = remain === null ? limit === null : remain >= 1;
  return Boolean(when?.authorized) && !isOpen;
}

export function calculateOfferState(offer: OfferFacts | null | undefined, at = new Date()): OfferDisplayState {
  if (!offer) throw new Error('Offer is required for state calculation');
  const { activeTime, startTime, endTime } = offer;
  const state = offer.state ?? '';

  if (state === OfferState.TRANSFERRING) return isOver(endTime, at) ? OfferComputedState.EXPIRED : state;
  const settled = Object.hasOwn(SETTLED, state) ? SETTLED[state] : undefined;
  if (settled) return settled;

  if (isUsedUp(offer)) return OfferState.REDEEMED;
  if (isAhead(activeTime, at)) return OfferComputedState.UPCOMING;
  if (isAhead(startTime, at)) return activeTime ? OfferComputedState.SCHEDULED : OfferComputedState.UPCOMING;
  return isOver(endTime, at) ? OfferComputedState.EXPIRED : OfferState.ACTIVE;
}

export function canCheckIn({ checkin }: OfferFacts, at = new Date()): boolean {
  if (!checkin?.startTime || !checkin.endTime) return false;
  // An unreadable date is not a number, and no comparison with it holds.
  return readTime(checkin.startTime) <= at.getTime() && at.getTime() <= readTime(checkin.endTime);
}

export function calculateTicketState(ticket: OfferFacts, at = new Date()): OfferDisplayState {
  if (ticket.when?.redeemed) {
    return isAhead(ticket.endTime, at) ? OfferComputedState.CHECKEDIN : OfferComputedState.USED;
  }
  const state = calculateOfferState(ticket, at);
  const isOpen =
    state === OfferState.ACTIVE || state === OfferComputedState.UPCOMING || state === OfferComputedState.SCHEDULED;
  if (isOpen && canCheckIn(ticket, at)) return OfferComputedState.TOCHECKIN;
  return state === OfferState.ACTIVE ? OfferComputedState.INPROGRESS : state;
}

/** A ticket for several people lets the next one in as long as the door is open. */
export const admitsMore = (ticket: OfferFacts, at = new Date()): boolean =>
  (ticket.redemption?.remain ?? 0) > 0 && canCheckIn(ticket, at);

export const calculateStateByKind = (offer: OfferFacts, at = new Date()): OfferDisplayState =>
  offer.kind === OfferKind.TICKET ? calculateTicketState(offer, at) : calculateOfferState(offer, at);

/** As far as the offer itself says. */
export function isRedeemable(offer: OfferFacts, at = new Date()): boolean {
  const state = calculateStateByKind(offer, at);
  const isOpen = state === OfferState.ACTIVE || state === OfferComputedState.TOCHECKIN;
  return isOpen || (state === OfferComputedState.CHECKEDIN && admitsMore(offer, at));
}
