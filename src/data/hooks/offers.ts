import type { Offer } from '@/data/records/offers/offer';
import type { Results, Stored } from '@/platform/database/types';
import { useRecord, useRecordsOfCards } from './recordHooks';

export const useOffer = (id?: string | null): Stored<Offer> | null => useRecord<Offer>('Offer', id);

export function useOffersForCards(cardIds: readonly string[], keyPaths?: readonly string[]): Results<Offer> {
  return useRecordsOfCards<Offer>('Offer', cardIds, { keyPaths });
}
