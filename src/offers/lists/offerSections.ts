/** A card's offers in the order in which they matter: what ends soon first, what is over last. */

import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { isOver as isPast } from '@/core/time/period';
import type { Offer } from '@/data/records/offers/offer';
import { isOfferUnread } from '@/data/records/offers/offerQuery';
import { calculateOfferState } from '@/data/records/offers/offerState';
import { isInactiveState, OfferComputedState, OfferKind, OfferState } from '@/data/records/offers/offerVocabulary';
import { isEndingSoon } from './ending';

const SECTIONS = ['expiringSoon', 'new', 'active', 'transferring', 'redeemed', 'expired'] as const;
type SectionStatus = (typeof SECTIONS)[number];

export const SECTION_TITLES: Readonly<Record<SectionStatus, TranslationKey>> = {
  expiringSoon: 'offer.list.expiringSoon',
  new: 'offer.list.new',
  active: 'status.active',
  transferring: 'status.transferring',
  redeemed: 'offer.list.redeemed',
  expired: 'offer.list.expired',
};

export interface OfferSection<Item = Offer> {
  readonly status: SectionStatus;
  readonly items: readonly Item[];
}

type Order = (one: Offer, other: Offer) => number;

const timeOf = (time: Date | null | undefined): number => time?.getTime() || 0;

/** Those without an end come last, the oldest first. */
const byEnd: Order = (one, other) => {
  const endOf = ({ endTime }: Offer): number => endTime?.getTime() ?? Number.MAX_VALUE;
  const ageOf = ({ createdAt }: Offer): number => timeOf(createdAt) || Number.MAX_VALUE;
  return endOf(one) - endOf(other) || ageOf(one) - ageOf(other);
};
const newestFirst: Order = (one, other) => timeOf(other.createdAt) - timeOf(one.createdAt);

/** When the offer became what it is now. */
function changedAt({ state, when, endTime, modifiedAt, createdAt }: Offer, now: Date): number {
  const isUsed = state === OfferState.REDEEMED || state === OfferState.FULLY_REDEEMED;
  const isOver = endTime && (isPast(endTime, now) || state === OfferState.CANCELLED);
  return timeOf(
    (isUsed && when?.redeemed) ||
      (state === OfferState.TRANSFERRED && when?.transferred) ||
      (isOver && endTime) ||
      modifiedAt ||
      createdAt,
  );
}

function sectionOf(offer: Offer, now: Date): SectionStatus {
  const state = calculateOfferState(offer, now);
  if (isInactiveState(state)) {
    return state === OfferState.CANCELLED || state === OfferComputedState.EXPIRED ? 'expired' : 'redeemed';
  }
  if (offer.state === OfferState.TRANSFERRING) return 'transferring';
  if (isEndingSoon(offer, now)) return 'expiringSoon';
  return isOfferUnread(offer, now) ? 'new' : 'active';
}

/** Only the sections that have offers. Tickets have a screen of their own. */
export function groupOffers(offers: Iterable<Offer>, now = new Date()): OfferSection[] {
  const latestFirst: Order = (one, other) => changedAt(other, now) - changedAt(one, now);
  const orders: Readonly<Record<SectionStatus, Order>> = {
    expiringSoon: (one, other) => timeOf(one.endTime) - timeOf(other.endTime),
    new: newestFirst,
    active: byEnd,
    transferring: byEnd,
    redeemed: latestFirst,
    expired: latestFirst,
  };
  const shown = [...offers].filter(({ kind }) => kind !== OfferKind.TICKET);
  const placed = shown.map((offer) => ({ offer, section: sectionOf(offer, now) }));
  return SECTIONS.map((status) => {
    const members = placed.filter(({ section }) => section === status).map(({ offer }) => offer);
    return { status, items: members.sort(orders[status]) };
  }).filter(({ items }) => items.length > 0);
}
