import { DatabaseManager } from '@/data/database/manager';
import { type Card, CardQuery } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { selectCardImageUrls } from './face/images';
import { preloadCardImages, resetPreloadState } from './face/preloading';

/** Loads what the wallet's cards look like, or one that may only be on its way there, before anybody looks. */
export function preloadWalletPictures(cardId?: string): void {
  const database = DatabaseManager.getInstance();
  const cards = database.objects<Card>('Card');
  for (const card of cardId ? cards.filtered('id == $0', cardId) : cards.filtered(CardQuery.effective)) {
    const master = card.masterId ? database.objectForPrimaryKey<CardMaster>('CardMaster', card.masterId) : null;
    preloadCardImages(selectCardImageUrls(card, master).preloadUris, 'normal');
  }
}

/** For when the picture cache was emptied. */
export function reloadWalletPictures(): void {
  resetPreloadState();
  preloadWalletPictures();
}
