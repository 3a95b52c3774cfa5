/** What a bag earns on the card's stamp card, and what little more would bring. */
import type { Currency } from '@/core/money/money';
import { getField, getText, getValue, objectsIn } from '@/core/util/objects';
import type { Reward } from '@/data/records/rewards/reward';
import { levelName, levelNumber } from '../rules/levels';
import { readStampRules } from '../rules/stampRules';
import { countingSpend, fillLevels, type StampLevel } from './bagStamps';
import { type OfferInReach, offersInReach } from './offersInReach';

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

const stampLevels = (reward: Reward): StampLevel[] =>
  reward.levels.map((level, index) => ({
    number: levelNumber(level, index),
    name: levelName(reward, index) ?? '',
    image: level.images[level.imageNdx ?? 0]?.url || level.images[0]?.url || undefined,
    stamps: level.stamps.length,
    stamped: level.stamps.filter(({ stamped }) => stamped).length,
  }));

export function projectUpsell(bag: unknown, reward: Reward | undefined, canShip: boolean): UpsellProjection {
  const code = getText(bag, 'currency.code') ?? '';
  const currency: Currency = { code, precision: getField(bag, 'currency.precision', 'number') };
  const offers = offersInReach({ bag, currency, canShip });
  const rules = readStampRules(reward?.qualifiers);
  if (!reward || !rules?.perStamp || getField(bag, 'policy.limit.noRewards', 'flag')) return { qualified: [], offers };

  const total = getField(bag, 'totalPrice', 'number') ?? 0;
  const spent = countingSpend(objectsIn(getValue(bag, 'items')), total, rules.filter);
  const { spend, filled, next } = fillLevels(stampLevels(reward), spent, rules, currency);
  const qualified = filled.map(({ number: level, name, image }) => ({
    id: `${reward.id}-${level}`,
    rewardId: reward.id,
    name,
    image,
    level,
  }));
  if (rules.isLimited) return { qualified, offers };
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
