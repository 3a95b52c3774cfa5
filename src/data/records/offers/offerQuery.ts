/**
 * What people find of their offers and tickets. Card, list, icon, search and reminders all ask these, each with
 * the time as $0, so that none of them counts what another one doesn't show.
 */
import { matches } from '@/platform/database/matches';
import type { Offer } from './offer';
import type { OfferFacts as StateFacts } from './offerState';
import { OfferKind, OfferState } from './offerVocabulary';

/** Offers can come before their time, and are pending until then. */
const shown =
  `deletedAt == null && visible != false && state != "${OfferState.CANCELLED}" && ` +
  `(state != "${OfferState.PENDING}" || startTime <= $0 || activeTime <= $0) && (purgeTime == null || purgeTime > $0)`;

/** Counted offers have their last use behind them, and so has a ticket that nobody counts once it let somebody in. */
const USED_UP =
  `(when.redeemed != null && (redemption.remain < 1 || (kind == "${OfferKind.TICKET}" && redemption.remain == null))) || ` +
  '(when.authorized != null && (redemption.remain < 1 || (redemption.remain == null && redemption.limit != null)))';

/** Up to its very end. A start that lies ahead is no hindrance: tickets come long before their evening. */
const open =
  `${shown} && (state == "${OfferState.ACTIVE}" || state == "${OfferState.PENDING}") && ` +
  `(endTime == null || endTime >= $0) && NOT (${USED_UP})`;

const BEGUN = '(startTime == null || startTime <= $0)';
const UNVIEWED = 'when.viewed == null';

/** The person has never looked at it. */
const unseen = `${open} && ${UNVIEWED}`;

export const OfferQuery = {
  /** On its card. */
  shown,
  /** Good for something. */
  open,
  /** At this moment. */
  usable: `${open} && ${BEGUN}`,
  unseen,
  /** A pop-up tells of it; also of those of which one has told already, and nobody could answer. $1 has their ids. */
  unannounced: `${unseen} && when.issued != null && when.authorized == null && (when.notified == null || id IN $1)`,
} as const;

type Time = Date | number;
type OfferFacts = StateFacts & Partial<Pick<Offer, 'deletedAt' | 'visible' | 'purgeTime' | 'kind'>>;

// The same for an offer in hand.
export const isOfferShown = (offer: OfferFacts, now: Time): boolean => matches(offer, OfferQuery.shown, now);
export const isOfferOpen = (offer: OfferFacts, now: Time): boolean => matches(offer, OfferQuery.open, now);
export const isOfferUsable = (offer: OfferFacts, now: Time): boolean => matches(offer, OfferQuery.usable, now);
export const isOfferUnread = (offer: Offer, now: Time): boolean => matches(offer, OfferQuery.unseen, now);
export const isOfferUnannounced = (offer: Offer, now: Time): boolean => matches(offer, OfferQuery.unannounced, now, []);

/** Both at once: a card can have hundreds, and nearly all that the two ask is the same. */
export function weighOffer(offer: Offer, now: Time): { readonly isUsable: boolean; readonly isUnread: boolean } {
  const isOpen = isOfferOpen(offer, now);
  return { isUsable: isOpen && matches(offer, BEGUN, now), isUnread: isOpen && matches(offer, UNVIEWED, now) };
}
