/**
 * What counts as not seen yet: on a widget, on its card and on the app's icon alike. Only what the person
 * can open counts, or a number would stay that nobody can clear.
 */
import type { WidgetData } from './cards/widgetData';
import type { Message } from './message';
import type { Offer } from './offers/offer';
import { OfferState } from './offers/offerVocabulary';
import { isRewardUnreadForBadge } from './rewards/rewardInstance';

/** Badges of these widgets repeat offers, rewards and messages, which are counted themselves. */
export const ENTITY_MIRROR_WIDGET_KEYS: ReadonlySet<string> = new Set(['offer', 'reward', 'message', 'receipt']);

export const normalizeUnreadCount = (value: unknown): number => (typeof value === 'number' && value > 0 ? value : 0);

type OfferFacts = Pick<Offer, 'state' | 'visible' | 'endTime' | 'purgeTime' | 'deletedAt'>;

/** Of use up to its very end. One that only starts later is pending, and counts nowhere until then. */
export function isOfferOpen({ state, visible, endTime, purgeTime, deletedAt }: OfferFacts, now: number): boolean {
  const isOver = endTime !== null && endTime.getTime() < now;
  const isPurged = purgeTime !== null && purgeTime.getTime() <= now;
  return state === OfferState.ACTIVE && visible !== false && !deletedAt && !isOver && !isPurged;
}

export const isOfferUnread = (offer: OfferFacts & Pick<Offer, 'when'>, now: number): boolean =>
  isOfferOpen(offer, now) && !offer.when?.viewed;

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

export const countUnreadOffers = (offers: Iterable<Offer>, now: number): number =>
  countWhere(offers, (offer) => isOfferUnread(offer, now));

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
