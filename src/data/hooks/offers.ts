import type { Offer } from '@/data/records/offers/offer';
import type { Results } from '@/platform/database/types';
import { useRecordsOfCards } from './recordHooks';

export function useOffersForCards(cardIds: readonly string[], keyPaths?: readonly string[]): Results<Offer> {
  return useRecordsOfCards<Offer>('Offer', cardIds, { keyPaths });
}
