/** What the levels of a stamp card are worth. */
import { getRegionalLocale } from '@/core/locale/locale';
import { formatNumber } from '@/core/money/money';
import { DiscountKind } from '@/data/records/offers/offerVocabulary';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import type { RewardLevel } from '@/data/records/rewards/rewardParts';
import { formatWorth } from '@/offers/worth';

type Worth = Pick<RewardLevel, 'name' | 'discount'>;

const NUMBER = String.raw`\d{1,3}(?:,\d{3})+(?:\.\d{1,2})?|\d+(?:\.\d{1,2})?`;
/** Not written into the pattern: see `checkCharacters` of `tools/firstScreen.ts`. */
const MONEY = '元|Dollar|EUR|USD|Voucher|抵用券|Reward';
/** The first that fits decides. A single figure on its own is a number of things. */
const NAMED_VALUES = [
  new RegExp(String.raw`\$\s*(${NUMBER})`),
  // Begun anew at each figure of a long number, it would take minutes.
  new RegExp(String.raw`(?<!\d,?)(${NUMBER})\s*(?:${MONEY})`, 'i'),
  /(?:^|\s)(\d{1,3}(?:,\d{3})+|\d{2,})(?=\s|$)/,
] as const;

/** Brands that give no discount with a level name its value at times: "$5 off". */
export function parseRewardValue(text: string | null | undefined): number | null {
  const found = NAMED_VALUES.map((pattern) => pattern.exec(text ?? '')?.[1]).find(Boolean);
  return Number(found?.replaceAll(',', '')) || null;
}

const getLevelRewardValue = ({ name, discount }: Worth): number | null =>
  discount?.value && discount.value > 0 ? discount.value : parseRewardValue(name);

const isMoneyLevel = ({ discount }: Worth): boolean => discount?.kind !== DiscountKind.PERCENTAGE;

/** What the person gets in money; nothing for a share of a price, which depends on the price. */
export const moneyOf = (level: Worth): number => (isMoneyLevel(level) ? (getLevelRewardValue(level) ?? 0) : 0);

/** Without a currency with the sign that most of them share. */
export const formatMoney = (amount: number, currency?: string): string =>
  currency ? formatWorth(amount, currency) : `$${formatNumber(amount, undefined, { maximumFractionDigits: 2 })}`;

/** "S$5", "20%", or what is free by its name; nothing when the level says neither. */
export function worthOfLevel(level: Worth, currency?: string): string | undefined {
  const value = getLevelRewardValue(level);
  if (value === null) return undefined;
  if (isMoneyLevel(level)) return formatMoney(value, currency);
  const isFree = Math.round(value * 100) === 100 && level.discount?.name;
  return isFree || formatNumber(value, getRegionalLocale(), { style: 'percent', maximumFractionDigits: 0 });
}

const sumOf = (levels: readonly RewardLevel[]): number => levels.reduce((sum, level) => sum + moneyOf(level), 0);

/** In money, with its full levels and with the others. */
export const earnedWith = (reward: RewardInstance): number =>
  sumOf(reward.instance.levels.filter((level) => reward.isLevelCompleted(level)));
export const stillToEarn = (reward: RewardInstance): number =>
  sumOf(reward.instance.levels.filter((level) => !reward.isLevelCompleted(level)));
