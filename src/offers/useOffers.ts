/** The person's offers and tickets for screens that list or show them: all that can be seen, or one by its id. */

import { useMemo, useState } from 'react';
import { useRecordTime } from '@/data/hooks/live';
import { useOffer as useOfferRecord } from '@/data/hooks/offers';
import { type Offer, OfferInstance } from '@/data/records/offers/offer';
import { isOfferUsable } from '@/data/records/offers/offerQuery';
import type { Stored } from '@/platform/database/types';
import { redeemOffer, type ShownOffers, useShownOffers } from './useShownOffers';

/** Records are there with the first drawing, and follow by themselves. What can't be used says so where it is used. */
const READ: { readonly loading: boolean; readonly error: string | null } = { loading: false, error: null };

export function useOffers(shown?: ShownOffers) {
  const offers = useShownOffers(shown);
  const [readAt, setReadAt] = useState(0);
  const now = Math.max(readAt, useRecordTime().getTime());
  const activeOffers = useMemo(() => offers.filter((offer) => isOfferUsable(offer, now)), [offers, now]);
  const refreshOffers = async (): Promise<void> => setReadAt(Date.now());
  return { ...READ, offers, activeOffers, refreshOffers, redeemOffer };
}

export function useOffer(offerId?: string | null) {
  return { ...READ, offer: useOfferRecord(offerId) };
}

const viewOf = (offer: Stored<Offer>): OfferInstance => new OfferInstance(offer);

export function useOfferInstances(shown?: ShownOffers) {
  const { offers, activeOffers, ...rest } = useOffers(shown);
  const views = useMemo(() => new Map(offers.map((offer) => [offer.id, viewOf(offer)])), [offers]);
  const active = useMemo(() => activeOffers.flatMap(({ id }) => views.get(id) ?? []), [activeOffers, views]);
  return { ...rest, offers: useMemo(() => [...views.values()], [views]), activeOffers: active };
}

export function useOfferInstance(offerId?: string | null) {
  const { offer, ...rest } = useOffer(offerId);
  return { ...rest, offer: useMemo(() => offer && viewOf(offer), [offer]) };
}
