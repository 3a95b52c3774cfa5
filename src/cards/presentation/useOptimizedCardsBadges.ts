import { useMemo } from 'react';
import { useMessagesForCards } from '@/data/hooks/messages';
import { useOffersForCards } from '@/data/hooks/offers';
import { useRewardsForCards } from '@/data/hooks/rewards';
import { useWidgetDataListForCards } from '@/data/hooks/widgetData';
import { type CardBadgeCounts, countCardBadges } from './cardBadges';

/**
 * The counts of many cards at once, by card id. The clock is read when a record changes: what ends
 * while the screen stands still is counted until then.
 */
export function useOptimizedCardsBadges(cardIds: readonly string[]): ReadonlyMap<string, CardBadgeCounts> {
  const offers = useOffersForCards(cardIds);
  const rewards = useRewardsForCards(cardIds);
  const messages = useMessagesForCards(cardIds);
  const widgetData = useWidgetDataListForCards(cardIds);
  return useMemo(
    () => countCardBadges(cardIds, { offers, rewards, messages, widgetData }, Date.now()),
    [cardIds, offers, rewards, messages, widgetData],
  );
}
