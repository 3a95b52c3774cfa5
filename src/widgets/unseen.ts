/**
 * All that the person has not seen yet, as the app's icon counts it. Only what they can open counts, or a number
 * would stay that nobody can clear.
 */
import { useRealmQuery } from '@/data/hooks/live';
import { countWidgetUnread } from '@/data/records/badgeCounts';
import { CardQuery } from '@/data/records/cards/card';
import type { WidgetData } from '@/data/records/cards/widgetData';
import type { Database, Results } from '@/platform/database/types';
import { type Findable, useFindable } from './findable';
import { findRecords, queryOf } from './onCards';

/** $0 is the time. */
export const BADGE_FILTER_OFFER = queryOf('Offer', 'unseen');
export const BADGE_FILTER_REWARD = queryOf('Reward', 'unseen');
export const BADGE_FILTER_MESSAGE = queryOf('Message', 'unseen');
/** $0 are the cards that the wallet doesn't show: nothing of theirs can be opened. */
export const BADGE_EXCL_DELETED_CARD = 'cardId == null OR NOT cardId IN $0';

/** Of these it is. */
const AWAY = `NOT (${CardQuery.effective})`;

export interface Unseen extends Findable {
  readonly widgets: readonly WidgetData[];
}
type UnseenCounts = Readonly<Record<keyof Unseen, number>>;

export const countUnseen = ({ offers, rewards, messages, widgets }: Unseen): UnseenCounts => ({
  offers: offers.length,
  rewards: rewards.length,
  messages: messages.length,
  widgets: countWidgetUnread(widgets),
});

export const totalOf = ({ offers, rewards, messages, widgets }: UnseenCounts): number =>
  offers + rewards + messages + widgets;

const idsOf = (records: Results<{ id: string }>): string[] => records.map(({ id }) => id);
const notOf = (awayCards: readonly string[]) => (all: Results<WidgetData>) =>
  all.filtered('deletedAt == null').filtered(BADGE_EXCL_DELETED_CARD, awayCards);

export function useUnseen(): Unseen {
  const away = idsOf(useRealmQuery<{ id: string }>('Card', (cards) => cards.filtered(AWAY), []));
  return { ...useFindable('unseen'), widgets: useRealmQuery('WidgetData', notOf(away), away) };
}

export function readUnseen(database: Database): Unseen {
  const away = idsOf(database.objects<{ id: string }>('Card').filtered(AWAY));
  return {
    offers: findRecords(database, 'Offer', 'unseen'),
    rewards: findRecords(database, 'Reward', 'unseen'),
    messages: findRecords(database, 'Message', 'unseen'),
    widgets: notOf(away)(database.objects<WidgetData>('WidgetData')),
  };
}
