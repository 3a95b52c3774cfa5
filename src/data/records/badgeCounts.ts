/** How much of what is given is not seen yet: on a widget, on its card and on the app's icon alike. */
import { normalizeUnreadCount, type WidgetData } from './cards/widgetData';
import { isMessageUnreadForBadge, type Message } from './message';
import type { Offer } from './offers/offer';
import { isOfferUnread } from './offers/offerQuery';
import type { Reward } from './rewards/reward';
import { isRewardUnreadForBadge } from './rewards/rewardQuery';

/** Badges of these widgets repeat offers, rewards and messages, which are counted themselves. */
export const ENTITY_MIRROR_WIDGET_KEYS: ReadonlySet<string> = new Set(['offer', 'reward', 'message', 'receipt']);

const countBy =
  <T>(isUnread: (record: T, now: number) => boolean) =>
  (records: Iterable<T>, now: number): number =>
    [...records].filter((record) => isUnread(record, now)).length;

export const countUnreadOffers = countBy<Offer>(isOfferUnread);
export const countUnreadMessages = countBy<Message>(isMessageUnreadForBadge);
export const countUnreadRewards = countBy<Reward>(isRewardUnreadForBadge);

export const countWidgetUnread = (widgetData: Iterable<Pick<WidgetData, 'key' | 'badge'>>): number =>
  [...widgetData]
    .filter(({ key }) => !ENTITY_MIRROR_WIDGET_KEYS.has(key))
    .reduce((sum, { badge }) => sum + normalizeUnreadCount(badge?.unread), 0);
