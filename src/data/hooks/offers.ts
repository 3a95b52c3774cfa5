import type { Offer } from '@/data/records/offers/offer';
import type { Results } from '@/platform/database/types';
import { useRecordsOfCards } from './recordHooks';

export function useOffersForCards(
  cardIds: readonly string[],
  raw = false,
  keyPaths?: readonly string[],
): Results<Offer> {
  return useRecordsOfCards<Offer>('Offer', cardIds, { raw, keyPaths });
}
