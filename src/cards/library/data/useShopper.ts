/** For whom the library is ranked. */
import { useEffect, useMemo, useRef, useState } from 'react';
import { useCountry } from '@/settings/installation/hooks/useCountry';
import { useRegions } from '@/settings/installation/hooks/useRegions';
import type { Taste } from '../ranking/affinity';
import type { Shopper } from '../ranking/featured';
import { isSameTaste, useAffinities } from './useAffinities';
import { useDiscoverCategories } from './useDiscoverCategories';
import { useOwnedMasterIds } from './useOwnedMasterIds';

/** What is learned of the person's taste counts from their next visit on: nothing changes places while they look. */
function useTasteOfVisit(personId: string | undefined, isActive: boolean): Taste {
  const known = useAffinities(personId);
  const [taste, setTaste] = useState(known);
  const latest = useRef(known);
  latest.current = known;
  const visitor = isActive ? (personId ?? '') : null;
  useEffect(() => {
    if (visitor !== null) setTaste((held) => (isSameTaste(held, latest.current) ? held : latest.current));
  }, [visitor]);
  return taste;
}

export function useShopper(personId: string | undefined, isActive: boolean): Shopper {
  const country = useCountry();
  const regions = useRegions();
  const excludedIds = useOwnedMasterIds();
  const taste = useTasteOfVisit(personId, isActive);
  const categories = useDiscoverCategories(taste.categoryAffinities);
  return useMemo(
    () => ({ ...taste, country, regions, categories, excludedIds }),
    [taste, country, regions, categories, excludedIds],
  );
}
