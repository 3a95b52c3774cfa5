import { useDeferredValue, useMemo } from 'react';
import { useRecordTime } from '@/data/hooks/live';
import { useWidgetDataListForCards } from '@/data/hooks/widgetData';
import type { Findable } from '@/widgets/findable';
import { type CardBadgeCounts, countCardBadges } from './cardBadges';

/** The counts of many cards at once, by card id, of all that is open on them. */
export function useOptimizedCardsBadges(
  cardIds: readonly string[],
  found: Findable,
): ReadonlyMap<string, CardBadgeCounts> {
  // A synchronisation brings news many times a second: a list that moves meanwhile goes before the counting.
  const offers = useDeferredValue(found.offers);
  const rewards = useDeferredValue(found.rewards);
  const messages = useDeferredValue(found.messages);
  const widgetData = useDeferredValue(useWidgetDataListForCards(cardIds));
  const now = useRecordTime().getTime();
  return useMemo(
    () => countCardBadges(cardIds, { offers, rewards, messages, widgetData }, now),
    [cardIds, offers, rewards, messages, widgetData, now],
  );
}
