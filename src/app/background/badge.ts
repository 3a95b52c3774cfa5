/**
 * Keeps the number on the app's icon: all that the person has not seen yet.
 *
 * Screens redraw it with every change of the records. Times pass without one, so it is counted
 * anew when the app leaves the foreground, which is when the icon is looked at.
 */
import { useEffect } from 'react';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { DatabaseManager } from '@/data/database/manager';
import { useRealmQuery } from '@/data/hooks/live';
import {
  countUnreadMessages,
  countUnreadOffers,
  countUnreadRewards,
  countWidgetUnread,
} from '@/data/records/badgeCounts';
import { CardQuery } from '@/data/records/cards/card';
import type { WidgetData } from '@/data/records/cards/widgetData';
import type { Message } from '@/data/records/message';
import type { Offer } from '@/data/records/offers/offer';
import { type Reward, RewardState } from '@/data/records/rewards/reward';
import { appState } from '@/platform/appState';
import type { Results } from '@/platform/database/types';

// Each filter has its own $0, a time or a list of ids: they are chained, never joined into one text.
export const BADGE_FILTER_OFFER = 'when.viewed == null AND deletedAt == null AND (endTime == null OR endTime >= $0)';
export const BADGE_FILTER_REWARD = [
  'deletedAt == null',
  'when.withdrawn == null',
  `(state == "${RewardState.ACTIVE}" OR state == "${RewardState.COMPLETED}")`,
  '(endTime == null OR endTime > $0)',
  '(startTime == null OR startTime <= $0)',
].join(' AND ');
export const BADGE_FILTER_MESSAGE =
  'when.viewed == null AND deletedAt == null AND (activeTime == null OR activeTime <= $0) AND (purgeTime == null OR purgeTime > $0)';
export const BADGE_EXCL_AWAY_CARD = 'cardId == null OR NOT cardId IN $0';
const FILTER_WIDGET_DATA = 'deletedAt == null';
/** Nothing of a card that the wallet doesn't show can be opened. */
const AWAY = `NOT (${CardQuery.effective})`;

const log = logger('useAppBadgeSync');

interface Unseen {
  offers: Results<Offer>;
  rewards: Results<Reward>;
  messages: Results<Message>;
  widgetData: Results<WidgetData>;
}

function countUnseen({ offers, rewards, messages, widgetData }: Unseen): number {
  const now = Date.now();
  return (
    countUnreadOffers(offers, now) +
    countUnreadRewards(rewards, now) +
    countUnreadMessages(messages, now) +
    countWidgetUnread(widgetData)
  );
}

const unseen =
  (filter: string, awayCards: readonly string[]) =>
  <T>(all: Results<T>): Results<T> =>
    all.filtered(filter, new Date()).filtered(BADGE_EXCL_AWAY_CARD, awayCards);

const idsOf = (records: Results<{ id: string }>): string[] => records.map(({ id }) => id);

function useUnseen<T>(type: string, filter: string, awayCards: readonly string[]): Results<T> {
  return useRealmQuery<T>(type, unseen(filter, awayCards), awayCards, true);
}

function useUnseenCount(): number {
  const away = idsOf(useRealmQuery<{ id: string }>('Card', (cards) => cards.filtered(AWAY), [], true));
  return countUnseen({
    offers: useUnseen<Offer>('Offer', BADGE_FILTER_OFFER, away),
    rewards: useUnseen<Reward>('Reward', BADGE_FILTER_REWARD, away),
    messages: useUnseen<Message>('Message', BADGE_FILTER_MESSAGE, away),
    widgetData: useUnseen<WidgetData>('WidgetData', FILTER_WIDGET_DATA, away),
  });
}

/** Also without screens. */
export function countNow(otherwise: number): number {
  try {
    const database = DatabaseManager.getInstance();
    const away = idsOf(database.objects<{ id: string }>('Card').filtered(AWAY));
    return countUnseen({
      offers: unseen(BADGE_FILTER_OFFER, away)(database.objects<Offer>('Offer')),
      rewards: unseen(BADGE_FILTER_REWARD, away)(database.objects<Reward>('Reward')),
      messages: unseen(BADGE_FILTER_MESSAGE, away)(database.objects<Message>('Message')),
      widgetData: unseen(FILTER_WIDGET_DATA, away)(database.objects<WidgetData>('WidgetData')),
    });
  } catch {
    return otherwise;
  }
}

function showOnIcon(count: number): void {
  getPartyServices()
    .notificationManager.setBadgeCount(count)
    .catch((cause: unknown) => log.debug('Badge not set', {}, cause));
}

/** Lives beside the screens as long as the person is signed in. */
export function AppBadge(): null {
  const count = useUnseenCount();
  useEffect(() => showOnIcon(count), [count]);
  useEffect(() => appState.watch((phase) => phase === 'background' && showOnIcon(countNow(count))), [count]);
  return null;
}
