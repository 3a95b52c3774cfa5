/** What counts as not seen yet, on a card's badge and on the app's icon alike. */

import type { WidgetData } from './cards/widgetData';
import type { Message } from './message';
import { isRewardUnreadForBadge } from './rewards/rewardInstance';

/** Badges of these widgets repeat offers, rewards and messages, which are counted themselves. */
export const ENTITY_MIRROR_WIDGET_KEYS: ReadonlySet<string> = new Set(['offer', 'reward', 'message', 'receipt']);

export const normalizeUnreadCount = (value: unknown): number => (typeof value === 'number' && value > 0 ? value : 0);

/** The feed of the Discover tab is nobody's mail. */
export function isMessageUnreadForBadge(
  {
    kind,
    deletedAt,
    when,
    activeTime,
    purgeTime,
  }: Pick<Message, 'kind' | 'deletedAt' | 'when' | 'activeTime' | 'purgeTime'>,
  now: number,
): boolean {
  if (kind === 'discover' || deletedAt || when?.viewed || (activeTime && activeTime.getTime() > now)) return false;
  const purgedAt = purgeTime?.getTime() ?? 0;
  return purgedAt === 0 || purgedAt > now;
}

const countWhere = <T>(items: Iterable<T>, test: (item: T) => boolean): number => [...items].filter(test).length;

export const countUnreadMessages = (messages: Iterable<Message>, now: number): number =>
  countWhere(messages, (message) => isMessageUnreadForBadge(message, now));

export const countUnreadRewards = (
  rewards: Iterable<Parameters<typeof isRewardUnreadForBadge>[0]>,
  now: number,
): number => countWhere(rewards, (reward) => isRewardUnreadForBadge(reward, now));

export const countWidgetUnread = (widgetData: Iterable<Pick<WidgetData, 'key' | 'badge'>>): number =>
  [...widgetData]
    .filter(({ key }) => !ENTITY_MIRROR_WIDGET_KEYS.has(key))
    .reduce((sum, { badge }) => sum + normalizeUnreadCount(badge?.unread), 0);
