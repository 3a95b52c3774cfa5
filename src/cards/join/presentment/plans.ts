/** The plans of a paid membership, cheapest first, and what a longer one saves. */
import { type CardMasterPricing, type Charge, chargeFor, type Seller } from '@/cards/pricings';
import { roundToCurrency } from '@/core/money/money';

const MAX_PLAN_OPTIONS = 8;

export interface PlanOption {
  readonly pricing: CardMasterPricing;
  readonly charge: Charge;
  /** Against paying the cheapest plan's yearly price for as long, in its currency. */
  readonly savings?: number;
  readonly savingsPercent?: number;
  /** For plans of more than one year, in whole units of the currency. */
  readonly perYearPrice?: number;
}

/** Brands count 52 weeks as a year. */
const DAYS_PER_YEAR = 364;

function yearsOf({ title, tenure }: CardMasterPricing): number {
  const named = /(?<!\d)(\d+)[\s-]*years?/i.exec(title ?? '')?.[1];
  if (named) return Math.max(1, Number(named));
  const days = Number(/P(\d+)D/i.exec(tenure ?? '')?.[1] ?? DAYS_PER_YEAR);
  return Math.max(1, Math.round(days / DAYS_PER_YEAR));
}

export function buildPlans(pricings: readonly CardMasterPricing[], seller: Seller): PlanOption[] {
  const priced = pricings
    .map((pricing) => ({ pricing, charge: chargeFor(pricing, seller), years: yearsOf(pricing) }))
    .sort((a, b) => a.charge.amount - b.charge.amount);
  const [cheapest] = priced;
  if (!cheapest) return [];
  const yearlyPrice = cheapest.charge.amount / cheapest.years;

  return priced.slice(0, MAX_PLAN_OPTIONS).map(({ pricing, charge, years }) => {
    if (years === 1) return { pricing, charge };
    const fullPrice = yearlyPrice * years;
    const savings = fullPrice - charge.amount;
    const savingsPercent = Math.round((savings / fullPrice) * 100);
    const perYearPrice = roundToCurrency(charge.amount / years, { code: charge.currency ?? '', precision: 0 });
    return { pricing, charge, perYearPrice, ...(savingsPercent > 0 && { savings, savingsPercent }) };
  });
}
