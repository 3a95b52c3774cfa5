/** How much waits for the holder of a card: things not seen yet, and things that can be used now. */
import { ENTITY_MIRROR_WIDGET_KEYS } from '@/data/records/badgeCounts';
import type { WidgetData } from '@/data/records/cards/widgetData';
import { normalizeUnreadCount } from '@/data/records/cards/widgetData';
import { isMessageUnreadForBadge, type Message } from '@/data/records/message';
import type { Offer } from '@/data/records/offers/offer';
import { weighOffer } from '@/data/records/offers/offerQuery';
import type { Reward } from '@/data/records/rewards/reward';
import { isRewardEarning, isRewardUnreadForBadge } from '@/data/records/rewards/rewardQuery';

interface Counts {
  valid: number;
  unread: number;
}

export interface CardBadgeCounts {
  readonly cardId: string;
  readonly offers: Counts;
  readonly rewards: Counts;
  /** Never valid: messages are read, not used. */
  readonly messages: Counts;
  readonly widgets: Counts;
  readonly total: Counts;
}

interface BadgeRecords {
  readonly offers: Iterable<Offer>;
  readonly rewards: Iterable<Reward>;
  readonly messages: Iterable<Message>;
  readonly widgetData: Iterable<WidgetData>;
}

const none = (): Counts => ({ valid: 0, unread: 0 });

export const emptyBadgeCounts = (cardId: string): CardBadgeCounts => ({
  cardId,
  offers: none(),
  rewards: none(),
  messages: none(),
  widgets: none(),
  total: none(),
});

const counts = (isValid: boolean, isUnread: boolean): Counts => ({
  valid: isValid ? 1 : 0,
  unread: isUnread ? 1 : 0,
});

function countOffer(offer: Offer, now: number): Counts {
  const { isUsable, isUnread } = weighOffer(offer, now);
  return counts(isUsable, isUnread);
}

const countReward = (reward: Reward, now: number): Counts =>
  counts(isRewardEarning(reward, now), isRewardUnreadForBadge(reward, now));

const countMessage = (message: Message, now: number): Counts => counts(false, isMessageUnreadForBadge(message, now));

function countWidget({ key, badge, deletedAt }: WidgetData): Counts {
  if (deletedAt || ENTITY_MIRROR_WIDGET_KEYS.has(key)) return none();
  return { valid: badge?.valid ?? 0, unread: normalizeUnreadCount(badge?.unread) };
}

const add = (sum: Counts, { valid, unread }: Counts): void => {
  sum.valid += valid;
  sum.unread += unread;
};

/** A record that has changed is another object, so only what is new is looked at again, as long as the time stays. */
const known = new WeakMap<object, { readonly now: number; readonly counts: Counts }>();

function recall<T extends object>(record: T, now: number, count: (record: T, now: number) => Counts): Counts {
  const before = known.get(record);
  if (before?.now === now) return before.counts;
  const counted = count(record, now);
  known.set(record, { now, counts: counted });
  return counted;
}

/** One entry for each of the cards, in one pass over the records; those of other cards count nowhere. */
export function countCardBadges(
  cardIds: Iterable<string>,
  { offers, rewards, messages, widgetData }: BadgeRecords,
  now: number,
): Map<string, CardBadgeCounts> {
  const badges = new Map(Array.from(cardIds, (cardId) => [cardId, emptyBadgeCounts(cardId)] as const));

  function tally<T extends { cardId?: string | null }>(
    records: Iterable<T>,
    part: 'offers' | 'rewards' | 'messages' | 'widgets',
    count: (record: T, now: number) => Counts,
  ): void {
    for (const record of records) {
      const badge = record.cardId ? badges.get(record.cardId) : undefined;
      if (!badge) continue;
      const counted = recall(record, now, count);
      add(badge[part], counted);
      add(badge.total, counted);
    }
  }
  tally(offers, 'offers', countOffer);
  tally(rewards, 'rewards', countReward);
  tally(messages, 'messages', countMessage);
  tally(widgetData, 'widgets', countWidget);
  return badges;
}
