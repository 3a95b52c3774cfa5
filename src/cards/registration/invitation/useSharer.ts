import { useRecordsOfCards } from '@/data/hooks/recordHooks';
import type { Offer } from '@/data/records/offers/offer';
import { OfferKind, OfferState } from '@/data/records/offers/offerVocabulary';
import type { Sharer } from '@/data/records/person/sharing';
import type { InvitationSharer } from './ZarboStage';

/** A gift can be for later, and waits all the same. */
const GIVEN = `deletedAt == null && visible != false && state != "${OfferState.CANCELLED}"`;

/** Who shares the card. Whoever gets something on it joins for its sake, and has to hear of that first. */
export function useSharer(cardId: string, sharer: Sharer | InvitationSharer | null | undefined) {
  const offers = useRecordsOfCards<Offer>('Offer', [cardId], { condition: GIVEN });
  if (!sharer?.name) return undefined;
  const gift = offers.find((offer) => offer.sharer?.name);
  const gives = gift && (gift.kind === OfferKind.TICKET ? 'ticket' : 'offer');
  return { name: sharer.name, imageUrl: sharer.imageUrl ?? undefined, gives } satisfies InvitationSharer;
}
