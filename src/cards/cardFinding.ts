/** What searches outside the wallet know of a card. */
import type { CardMaster } from '@/data/records/cards/cardMaster';
import { selectCardImageUrls } from './face/images';
import { buildCardSearchTags, getCardMasterKeywordTags } from './face/search';
import type { FaceCard } from './face/types';

/** The words by which the brand wants to be found. */
export const findKeywordTags = (master: Partial<CardMaster> | null): string[] => getCardMasterKeywordTags(master);

export const findCardFacts = (card: Partial<FaceCard>, master: Partial<CardMaster>) => ({
  words: buildCardSearchTags(card, master)
    .split(',')
    .map((word) => word.trim())
    .filter(Boolean),
  pictureUrl: selectCardImageUrls(card, master).spotlightUrl,
});
