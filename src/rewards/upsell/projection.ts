/** What a bag earns on the card's stamp card, and what little more would bring. */
import type { Currency } from '@/core/money/money';
import { getField, getText, getValue, objectsIn } from '@/core/util/objects';
import type { Reward } from '@/data/records/rewards/reward';
import { type BagStamps, countingSpend, fillLevels } from './bagStamps';
import { type OfferInReach, offersInReach } from './offersInReach';
import { type StampCard, stampCardIn, stampCardOf } from './stampCards';

export interface UpsellProjection {
  readonly stamp?: {
    readonly earned: number;
    readonly remain: number;
    readonly spend: number;
    readonly level: number;
  };
  /** Levels that the bag fills. */
  readonly qualified: ReadonlyArray<{
    readonly id: string;
    readonly rewardId: string;
    readonly name: string;
    readonly image?: string;
    readonly level: number;
  }>;
  readonly offers: readonly OfferInReach[];
  readonly nextRewardLevel?: {
    readonly name: string;
    readonly image?: string;
    readonly level: number;
    readonly stampsRequired: number;
    /** To fill it: a part of the next stamp may be paid for already. */
    readonly spend: number;
    readonly offer: { readonly name: string; readonly image?: string };
  };
}

/** What a bag brings on a stamp card; nothing where it brings no stamps. */
export function stampsOf(bag: unknown, card: StampCard | undefined): BagStamps | undefined {
  if (!card?.rules?.perStamp || getField(bag, 'policy.limit.noRewards', 'flag')) return undefined;
  const total = getField(bag, 'totalPrice', 'number') ?? 0;
  const spent = countingSpend(objectsIn(getValue(bag, 'items')), total, card.rules.filter);
  return fillLevels(card.levels, spent, card.rules, currencyOf(bag));
}

export const currencyOf = (bag: unknown): Currency => ({
  code: getText(bag, 'currency.code') ?? '',
  precision: getField(bag, 'currency.precision', 'number'),
});

/** Without a card of the person's own the rules of the bag may still name one that it would begin. */
export function projectUpsell(bag: unknown, reward: Reward | undefined, canShip: boolean): UpsellProjection {
  const offers = offersInReach({ bag, currency: currencyOf(bag), canShip });
  const card = reward ? stampCardOf(reward) : stampCardIn(bag);
  const stamps = stampsOf(bag, card);
  if (!card || !stamps) return { qualified: [], offers };
  const { spend, filled, next } = stamps;
  const qualified = filled.map(({ number: level, name, image }) => ({
    id: `${card.id}-${level}`,
    rewardId: card.id,
    name,
    image,
    level,
  }));
  if (card.rules?.isLimited) return { qualified, offers };
  const { name, image, number: level } = next?.level ?? { name: '', number: 1 };
  return {
    stamp: { earned: next?.earned ?? 0, remain: next?.remain ?? 0, spend, level },
    qualified,
    offers,
    nextRewardLevel: next && {
      name,
      image,
      level,
      stampsRequired: next.remain,
      spend: next.spend,
      offer: { name, image },
    },
  };
}
