/** All that the person has not seen yet, as the app's icon counts it. */
import type { Database, Results } from '@/platform/database/types';
import { countUnreadMessages, countUnreadOffers, countUnreadRewards, countWidgetUnread } from '../records/badgeCounts';
import { CardQuery } from '../records/cards/card';
import type { WidgetData } from '../records/cards/widgetData';
import type { Message } from '../records/message';
import type { Offer } from '../records/offers/offer';
import { type Reward, RewardState } from '../records/rewards/reward';
import { useRealmQuery } from './live';

/** Queries that leave little to count. Each has its own $0: they are chained, never joined into one text. */
const FILTERS = {
  Offer: 'when.viewed == null AND deletedAt == null AND (endTime == null OR endTime >= $0)',
  Reward: [
    'deletedAt == null',
    'when.withdrawn == null',
    `(state == "${RewardState.ACTIVE}" OR state == "${RewardState.COMPLETED}")`,
    '(endTime == null OR endTime > $0)',
    '(startTime == null OR startTime <= $0)',
  ].join(' AND '),
  Message:
    'when.viewed == null AND deletedAt == null AND (activeTime == null OR activeTime <= $0) AND (purgeTime == null OR purgeTime > $0)',
  WidgetData: 'deletedAt == null',
};
const NOT_OF_AWAY_CARD = 'cardId == null OR NOT cardId IN $0';
/** Nothing of a card that the wallet doesn't show can be opened. */
const AWAY = `NOT (${CardQuery.effective})`;

export interface Unseen {
  readonly offers: readonly Offer[];
  readonly rewards: readonly Reward[];
  readonly messages: readonly Message[];
  readonly widgets: readonly WidgetData[];
}
export type UnseenCounts = Readonly<Record<keyof Unseen, number>>;

export function countUnseen({ offers, rewards, messages, widgets }: Unseen): UnseenCounts {
  const now = Date.now();
  return {
    offers: countUnreadOffers(offers, now),
    rewards: countUnreadRewards(rewards, now),
    messages: countUnreadMessages(messages, now),
    widgets: countWidgetUnread(widgets),
  };
}

export const totalOf = ({ offers, rewards, messages, widgets }: UnseenCounts): number =>
  offers + rewards + messages + widgets;

const unseen =
  (type: keyof typeof FILTERS, awayCards: readonly string[]) =>
  <T>(all: Results<T>): Results<T> =>
    all.filtered(FILTERS[type], new Date()).filtered(NOT_OF_AWAY_CARD, awayCards);

const idsOf = (records: Results<{ id: string }>): string[] => records.map(({ id }) => id);

const useUnseenOf = <T>(type: keyof typeof FILTERS, awayCards: readonly string[]): Results<T> =>
  useRealmQuery<T>(type, unseen(type, awayCards), awayCards);

export function useUnseen(): Unseen {
  const away = idsOf(useRealmQuery<{ id: string }>('Card', (cards) => cards.filtered(AWAY), []));
  return {
    offers: useUnseenOf<Offer>('Offer', away),
    rewards: useUnseenOf<Reward>('Reward', away),
    messages: useUnseenOf<Message>('Message', away),
    widgets: useUnseenOf<WidgetData>('WidgetData', away),
  };
}

export function readUnseen(database: Database): Unseen {
  const away = idsOf(database.objects<{ id: string }>('Card').filtered(AWAY));
  return {
    offers: unseen('Offer', away)(database.objects<Offer>('Offer')),
    rewards: unseen('Reward', away)(database.objects<Reward>('Reward')),
    messages: unseen('Message', away)(database.objects<Message>('Message')),
    widgets: unseen('WidgetData', away)(database.objects<WidgetData>('WidgetData')),
  };
}
