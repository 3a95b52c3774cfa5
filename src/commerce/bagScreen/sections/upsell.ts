/** What little is missing to a stamp, a reward or a discount, as rows in the order of their closeness. */
import type { Translate } from '@/core/i18n/translate';
import { getField, getText, getValue, objectsIn, type PlainObject } from '@/core/util/objects';

export type UpsellRow = { readonly id: string } & (
  | { readonly kind: 'stamp'; readonly spend: number }
  | { readonly kind: 'reward'; readonly spend: number; readonly name: string }
  | {
      readonly kind: 'offer';
      readonly spend: number;
      readonly name: string;
      /** Takes the place of a discount that the bag has already. */
      readonly isUpgrade: boolean;
    }
  | { readonly kind: 'earned'; readonly name: string }
);

/** Beside what is earned already; free delivery is always worth telling. */
const MOST_OFFERS = 2;
/** Of stamps, to a reward that is as good as there. */
const NEARLY_THERE = 2;

const amountOf = (source: unknown, path: string): number => Number(getValue(source, path) ?? 0) || 0;
const isOfDelivery = (offer: PlainObject): boolean => getText(offer, 'discount.targetType') === 'shipping';

function discountName(offer: PlainObject, t: Translate): string {
  const value = getField(offer, 'discount.value', 'number') ?? 0;
  if (getText(offer, 'discount.kind') !== 'percentage') return t('bag.upsell.discount');
  if (value === 1) return t(isOfDelivery(offer) ? 'bag.upsell.freeShipping' : 'bag.upsell.freeItem');
  return t('bag.upsell.percentOff', { percent: Math.round(value * 100) });
}

function stampRows(data: unknown, t: Translate): UpsellRow[] {
  const stamp = getField(data, 'stamp', 'object');
  const next = getField(data, 'nextRewardLevel', 'object');
  const [remain, spend] = [amountOf(stamp, 'remain'), amountOf(stamp, 'spend')];
  if (!stamp || remain <= 0) return [];
  const level = String(getValue(stamp, 'level') ?? '');
  const rows: UpsellRow[] = spend > 0 ? [{ id: `stamp${level}`, kind: 'stamp', spend }] : [];
  const offer = getField(next, 'offer', 'object');
  if (!offer || remain > NEARLY_THERE) return rows;
  return [
    ...rows,
    {
      id: `rewardStamp${level}`,
      kind: 'reward',
      // A part of the next stamp may be paid for already.
      spend: amountOf(next, 'spend') || spend * remain,
      name: getText(offer, 'name') || getText(next, 'name') || t('bag.upsell.aReward'),
    },
  ];
}

export function buildUpsellRows(data: unknown, t: Translate): readonly UpsellRow[] {
  const earned = objectsIn(getValue(data, 'qualified'));
  const offers = objectsIn(getValue(data, 'offers'));
  const room = Math.max(0, MOST_OFFERS - earned.length);
  const others = offers.filter((offer) => !isOfDelivery(offer)).slice(0, room);
  return [
    ...stampRows(data, t),
    ...offers
      .filter((offer) => isOfDelivery(offer) || others.includes(offer))
      .map(
        (offer): UpsellRow => ({
          id: `toqualify-${getText(offer, 'offerId')}`,
          kind: 'offer',
          spend: amountOf(offer, 'spend'),
          name: getText(offer, 'name') || discountName(offer, t),
          isUpgrade: offer.isUpgrade === true,
        }),
      ),
    ...earned.map(
      (reward): UpsellRow => ({
        id: `${getText(reward, 'rewardId')}-${String(reward.level)}`,
        kind: 'earned',
        name: getText(reward, 'name') || t('bag.upsell.aReward'),
      }),
    ),
  ];
}
