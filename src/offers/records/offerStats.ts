import type { Offer } from '@/data/records/offers/offer';
import type { OfferKind } from '@/data/records/offers/offerVocabulary';

interface Counts {
  valid: number;
  unread: number;
}
/** Of a card, and of each kind of its offers. */
export type OfferStats = Counts & { [Kind in OfferKind]?: Counts };

type Counted = Pick<Offer, 'cardId' | 'kind'>;

/** By card. Cards without news are left out. */
export function countOffers(unread: readonly Counted[], valid: readonly Counted[]): Record<string, OfferStats> {
  const stats: Record<string, OfferStats> = {};
  const add = (what: keyof Counts, { cardId, kind }: Counted): void => {
    const ofCard = stats[cardId ?? ''];
    if (!ofCard) return;
    ofCard[what] += 1;
    if (!kind) return;
    const ofKind = ofCard[kind] ?? { valid: 0, unread: 0 };
    ofCard[kind] = ofKind;
    ofKind[what] += 1;
  };
  for (const { cardId } of unread) stats[cardId ?? ''] ??= { valid: 0, unread: 0 };
  for (const offer of unread) add('unread', offer);
  for (const offer of valid) add('valid', offer);
  return stats;
}
