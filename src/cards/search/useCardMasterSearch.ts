import { useEffect, useMemo, useState } from 'react';
import { useRegions } from '@/settings/installation/hooks/useRegions';
import { type CardMasterThumbnail, useCatalogue } from './catalogue';
import { isQueryLongEnough, searchCatalogue } from './masterSearch';

export const SEARCH_PAGE_SIZE = 200;

interface CardMasterSearch {
  readonly results: readonly CardMasterThumbnail[];
  /** Of all that match. */
  readonly total: number;
  readonly hasMore: boolean;
  /** What was found belongs to an older query still. */
  readonly isSearching: boolean;
}

const NOTHING: readonly CardMasterThumbnail[] = [];
const EVERYWHERE: readonly string[] = [];

/** `categoryTags` restricts the search to cards that carry one of them; none is no restriction. */
export function useCardMasterSearch(
  query: string,
  limit = SEARCH_PAGE_SIZE,
  categoryTags: readonly string[] = EVERYWHERE,
): CardMasterSearch {
  const catalogue = useCatalogue();
  const regions = useRegions();
  const wanted = isQueryLongEnough(query) ? query.trim() : '';
  const [found, setFound] = useState({ query: '', cards: NOTHING });

  useEffect(() => {
    if (!wanted || !catalogue) return;
    const search = new AbortController();
    void searchCatalogue(catalogue, { query: wanted, regions, categoryTags }, search.signal).then((cards) => {
      if (cards) setFound({ query: wanted, cards });
    });
    return () => search.abort();
  }, [wanted, catalogue, regions, categoryTags]);

  return useMemo(() => {
    const cards = wanted ? found.cards : NOTHING;
    const results = cards.slice(0, limit);
    const hasMore = cards.length > results.length;
    return { results, total: cards.length, hasMore, isSearching: wanted !== '' && found.query !== wanted };
  }, [wanted, found, limit]);
}
