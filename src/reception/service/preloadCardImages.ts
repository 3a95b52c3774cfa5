/** Loads the pictures of a card that a brand has sent, before its invitation shows them. */
import { DatabaseManager } from '@/data/database/manager';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { preloadImages } from '@/shared/ui/images/preloadImages';

export function preloadCardImages(cardId: string, cardmasterId: string): void {
  const database = DatabaseManager.getInstance();
  const card = database.objectForPrimaryKey<Card>('Card', cardId);
  const master = database.objectForPrimaryKey<CardMaster>('CardMaster', cardmasterId);
  const own = card?.useCustomImage ? card.image : undefined;
  const links = [
    ...(master?.images ?? []).flatMap(({ front, thumbnail }) => [front, thumbnail]),
    ...[own?.front, own?.thumbnail],
    ...(master?.brand?.logos ?? []).flatMap(({ front, standard, thumbnail }) => [front, standard, thumbnail]),
    ...(card?.welcomeOffer?.images ?? []).map(({ url }) => url),
  ];
  const look = { cacheProfile: 'immutable', priority: 'high' } as const;
  preloadImages(links.flatMap((uri) => (uri ? { source: { uri }, ...look } : [])));
}
