import { useMemo } from 'react';
import { useMessagesForCards } from '@/data/hooks/messages';
import { useOffersForCards } from '@/data/hooks/offers';
import { useRewardsForCards } from '@/data/hooks/rewards';
import { useWidgetDataListForCards } from '@/data/hooks/widgetData';
import { type CardBadgeCounts, countCardBadges } from './cardBadges';

/** Only these change a count; synchronisation touches the records far more often. */
const OFFER_FIELDS = ['cardId', 'state', 'startTime', 'endTime', 'when', 'deletedAt'];
const REWARD_FIELDS = [...OFFER_FIELDS, 'levels', 'transactions'];
const MESSAGE_FIELDS = ['cardId', 'kind', 'when', 'activeTime', 'purgeTime', 'deletedAt'];
const WIDGET_FIELDS = ['cardId', 'key', 'badge', 'deletedAt'];

/**
 * The counts of many cards at once, by card id. The clock is read when a record changes: what ends
 * while the screen stands still is counted until then.
 */
export function useOptimizedCardsBadges(cardIds: readonly string[]): ReadonlyMap<string, CardBadgeCounts> {
  const offers = useOffersForCards(cardIds, true, OFFER_FIELDS);
  const rewards = useRewardsForCards(cardIds, true, REWARD_FIELDS);
  const messages = useMessagesForCards(cardIds, true, MESSAGE_FIELDS);
  const widgetData = useWidgetDataListForCards(cardIds, true, WIDGET_FIELDS);
  return useMemo(
    () => countCardBadges(cardIds, { offers, rewards, messages, widgetData }, Date.now()),
    [cardIds, offers, rewards, messages, widgetData],
  );
}
