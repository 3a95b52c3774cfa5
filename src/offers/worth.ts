/** What an offer is worth, as a printed voucher would say it. */
import { getRegionalLocale } from '@/core/locale/locale';
import { type Currency, formatCurrencyDisplay, formatNumber } from '@/core/money/money';
import type { Offer } from '@/data/records/offers/offer';
import { DiscountKind, OfferKind } from '@/data/records/offers/offerVocabulary';

/** Round sums without decimals. */
export const formatWorth = (value: number, currency: Currency): string =>
  formatCurrencyDisplay(value, currency, getRegionalLocale(), Number.isInteger(value) ? { precision: 0 } : {});

/** The sum that a voucher stands for; nothing for other offers. */
export function voucherAmount({ kind, discount }: Pick<Offer, 'kind' | 'discount'>): string | undefined {
  const { value, currency } = discount ?? {};
  const isSum = kind === OfferKind.VOUCHER && discount?.kind !== DiscountKind.PERCENTAGE;
  return isSum && value && currency ? formatWorth(value, currency) : undefined;
}

/** All of the price is off. */
export const isFree = ({ discount }: Pick<Offer, 'discount'>): boolean =>
  discount?.kind === DiscountKind.PERCENTAGE && discount.value === 1;

/** "S$5" or "20%"; nothing when the offer names no figure, or gives all of it. */
export function worthOf({ discount }: Pick<Offer, 'discount'>): string | undefined {
  const { kind, value, currency } = discount ?? {};
  if (!value) return undefined;
  if (kind === DiscountKind.PERCENTAGE) {
    return value < 1
      ? formatNumber(value, getRegionalLocale(), { style: 'percent', maximumFractionDigits: 1 })
      : undefined;
  }
  return currency ? formatWorth(value, currency) : undefined;
}
