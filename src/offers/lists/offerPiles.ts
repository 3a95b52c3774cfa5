/**
 * Like offers lie on each other: a page of the pager or a row of the list shows the one on top.
 * Piles hold ids alone, because an offer can be deleted while its pile is on the screen.
 */

import { groupBy } from '@/core/util/groupBy';
import type { Offer } from '@/data/records/offers/offer';
import { calculateOfferState } from '@/data/records/offers/offerState';
import { OfferKind, OfferState } from '@/data/records/offers/offerVocabulary';
import type { OfferSection } from './offerSections';
import { type Page, pageOf } from './pages';

const dayOf = (time: Date | null): string => (time ? time.toDateString() : '');

/** What can't be used now lies alone, and so does what is collected at a counter. */
function pileKey(offer: Offer, now: Date): string {
  const { id, masterId, kind, startTime, endTime } = offer;
  const state = calculateOfferState(offer, now);
  if (state !== OfferState.ACTIVE || !masterId || kind === OfferKind.PICKUP) return id;
  // A record of its own, which is read for whoever looks.
  const worth = kind === OfferKind.VOUCHER ? offer.discount?.value : null;
  return JSON.stringify([masterId, dayOf(startTime), dayOf(endTime), worth]);
}

/** In the order of the offers, each pile where its first one was. */
export function pileUp(offers: readonly Offer[], now = new Date()): Page[] {
  const likes = groupBy(offers, ({ masterId }) => masterId);
  // Most are the only one of their kind, and need no closer look.
  const keyOf = (offer: Offer) => (likes.get(offer.masterId)?.length === 1 ? offer.id : pileKey(offer, now));
  return [...groupBy(offers, keyOf).values()].map(pageOf);
}

/** A pile stands where its first offer does, whatever sections the others belong to. */
export function pileUpSections(sections: readonly OfferSection[], now = new Date()): OfferSection<Page>[] {
  const piles = new Map(
    pileUp(
      sections.flatMap(({ items }) => items),
      now,
    ).map((pile) => [pile.id, pile]),
  );
  return sections
    .map(({ status, items }) => ({ status, items: items.flatMap(({ id }) => piles.get(id) ?? []) }))
    .filter(({ items }) => items.length > 0);
}
