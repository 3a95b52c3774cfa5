/** The offers and tickets that the person can see, newest first, as they are now. */
import { useMemo, useState } from 'react';
import { getPartyServices } from '@/core/services';
import { useHeldCardIds } from '@/data/hooks/cards';
import { useRealmQuery, useRecordTime } from '@/data/hooks/live';
import { type Offer, OfferSchema } from '@/data/records/offers/offer';
import { isOfferShown } from '@/data/records/offers/offerQuery';
import type { Stored } from '@/platform/database/types';
import type { RedemptionOptions, RedemptionResult } from './redemption/redemptions';

export interface ShownOffers {
  /** Of all cards without it. */
  readonly cardId?: string | null;
  /** Exactly these, of whatever card. */
  readonly ids?: readonly string[];
  readonly kinds?: readonly string[];
  /** These as well, whatever else is asked for. */
  readonly also?: readonly string[];
}

function conditionOf({ cardId, ids, kinds = [] }: ShownOffers): string {
  if (ids) return 'id IN $1';
  const conditions = [cardId ? 'cardId == $2' : '', kinds.length > 0 ? 'kind IN $3' : ''].filter(Boolean);
  return conditions.join(' && ') || 'id != null';
}

/** The rest changes while somebody only turns the pages: what they have looked at is marked each time. */
const UNSEEN: readonly string[] = ['when', 'lastSyncedAt', '_model'];
const WATCHED = Object.keys(OfferSchema.properties).filter((field) => !UNSEEN.includes(field));

/** Offers of a card that is hidden or gone are not shown either. */
export function useShownOffers(shown: ShownOffers = {}): readonly Stored<Offer>[] {
  const { cardId = '', ids = [], kinds = [], also = [] } = shown;
  const condition = conditionOf(shown);
  const now = useRecordTime();
  const offers = useRealmQuery<Offer>(
    'Offer',
    (all) =>
      all
        .filtered('deletedAt == null && visible != false')
        .filtered(`id IN $0 || (${condition})`, also, ids, cardId, kinds)
        .sorted('createdAt', true),
    [condition, cardId, ids.join(), kinds.join(), also.join()],
    WATCHED,
  );
  const cardIds = useHeldCardIds();
  /** What is withdrawn while the person looks at it doesn't vanish before their eyes. */
  const [met] = useState(() => new Set<string>());
  return useMemo(() => {
    const held = new Set(cardIds);
    for (const offer of offers) if (isOfferShown(offer, now)) met.add(offer.id);
    return offers.filter((offer) => met.has(offer.id) && (!offer.cardId || held.has(offer.cardId)));
  }, [offers, cardIds, met, now]);
}

/** Fails with the reason why the offer can't be used. */
export function redeemOffer(offerId: string, options?: RedemptionOptions): Promise<RedemptionResult> {
  const { offerService, personService } = getPartyServices();
  return offerService.redeemOffer(offerId, personService.getPersonId(), options);
}
