/** Which cards the wallet lists, and in which order. */
import { sortCardsByUsage } from '@/cards/categories/usage';
import { matchesSearchQuery } from '@/cards/face/search';
import { getPinTimestamp, PIN_TAG_PREFIX, sortByPinTime } from '@/cards/presentation/pins';
import { scoreFieldsForSearch } from '@/cards/search/scoring';
import { getTextQuery, parseSearchQuery } from '@/cards/search/searchQuery';
import type { Card } from '@/data/records/cards/card';
import type { Results } from '@/platform/database/types';
import type { CardListItem } from './projection';

type Pinned = Pick<CardListItem, 'pinTimestamp'>;

export const sortCardRenderDatasWithPins = <Card extends Pinned>(cards: readonly Card[]): readonly Card[] =>
  sortByPinTime(cards, ({ pinTimestamp }) => pinTimestamp);

/**
 * The cards that stand first in that order, and all others of their brands: it takes those to tell
 * cards of one brand apart. Expects the newest first, and reads few of them.
 */
export function findFirstCards(cards: Results<Card>, count: number): Results<Card> {
  const usedSince = cards.sorted('_lastUsed', true)[count - 1]?._lastUsed ?? new Date(0);
  const newSince = cards.filtered('_lastUsed == null')[count - 1]?.createdAt ?? new Date(0);
  const candidates = cards.filtered(
    '_lastUsed >= $0 OR (_lastUsed == null AND createdAt >= $1) OR ANY tags.user BEGINSWITH $2',
    ...[usedSince, newSince, PIN_TAG_PREFIX],
  );
  const ordered = sortCardsByUsage(candidates).map(({ masterId, tags }) => ({
    masterId,
    pinTimestamp: getPinTimestamp(tags),
  }));
  const first = sortCardRenderDatasWithPins(ordered).slice(0, count);
  return cards.filtered('masterId IN $0', [...new Set(first.map(({ masterId }) => masterId))]);
}

/** Cards of a country that the query names come first, then those that fit best; else the order stays. */
export function searchCards(
  cards: readonly CardListItem[],
  query: string,
  regions: readonly string[],
): readonly CardListItem[] {
  const parsed = parseSearchQuery(query, regions);
  const { searchWords, exactCountryCodes, wordCountryCodes } = parsed;
  const textQuery = getTextQuery(parsed);

  const found = cards.flatMap((card) => {
    const primary = [card.brandName, card.cardName, card.brandLong, card.userDisplayName];
    const secondary = [...card.tags, card.notes];
    const isInCountry = card.regions.some((region) => exactCountryCodes.includes(region));
    const text = [...primary, ...secondary].filter(Boolean).join(',');
    if (!isInCountry && !(textQuery && matchesSearchQuery(text, textQuery))) return [];
    const score = scoreFieldsForSearch(primary, secondary, searchWords, card.regions, wordCountryCodes);
    return [{ card, score, isElsewhere: exactCountryCodes.length > 0 && !isInCountry }];
  });
  found.sort((a, b) => Number(a.isElsewhere) - Number(b.isElsewhere) || a.score - b.score);
  return found.map(({ card }) => card);
}
