import { useMemo } from 'react';
import { useWidgetDataListForCards } from '@/data/hooks/widgetData';
import { useFindable } from '@/widgets/findable';
import { type CardBadgeCounts, countCardBadges } from './cardBadges';

/** The counts of many cards at once, by card id. */
export function useOptimizedCardsBadges(cardIds: readonly string[]): ReadonlyMap<string, CardBadgeCounts> {
  const { offers, rewards, messages } = useFindable('open');
  const widgetData = useWidgetDataListForCards(cardIds);
  return useMemo(
    () => countCardBadges(cardIds, { offers, rewards, messages, widgetData }, Date.now()),
    [cardIds, offers, rewards, messages, widgetData],
  );
}
