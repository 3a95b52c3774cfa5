/** What searches outside the wallet know of a card. */
import { selectCardImageUrls } from './face/images';
import { buildCardSearchTags, getCardMasterKeywordTags } from './face/search';
import type { FaceCard, FaceMaster } from './face/types';

/** The words by which the brand wants to be found. */
export const findKeywordTags = (master: Partial<FaceMaster> | null): string[] => getCardMasterKeywordTags(master);

export const findCardFacts = (card: Partial<FaceCard>, master: Partial<FaceMaster>) => ({
  words: buildCardSearchTags(card, master)
    .split(',')
    .map((word) => word.trim())
    .filter(Boolean),
  pictureUrl: selectCardImageUrls(card, master).spotlightUrl,
});
