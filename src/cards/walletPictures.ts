import { DatabaseManager } from '@/data/database/manager';
import { type Card, CardQuery } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { selectCardImageUrls } from './face/images';
import { preloadCardImages } from './face/preloading';

/** Loads what the wallet's cards look like, or one of them, before anybody looks. */
export function preloadWalletPictures(cardId?: string): void {
  const database = DatabaseManager.getInstance();
  const wallet = database.objects<Card>('Card').filtered(CardQuery.effective);
  for (const card of cardId ? wallet.filtered('id == $0', cardId) : wallet) {
    const master = card.masterId ? database.objectForPrimaryKey<CardMaster>('CardMaster', card.masterId) : null;
    preloadCardImages(selectCardImageUrls(card, master).preloadUris, 'normal');
  }
}
