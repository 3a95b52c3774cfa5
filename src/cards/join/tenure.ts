import type { Translate } from '@/core/i18n/translate';

/** A month and a year, less the days that brands leave out. */
const MONTH_FROM_DAYS = 25;
const YEAR_FROM_DAYS = 350;

/** How long a membership lasts, as it stands beside its price: "/year", "monthly", "/6 months". */
export function formatTenurePeriod(tenure: string | undefined, translate: Translate): string {
  if (!tenure) return translate('cardLibrary.membership.tenure.year');
  const count = (unit: string): number => Number(new RegExp(`(\\d+)${unit}`).exec(tenure)?.[1] ?? 0);
  const [years, months, days] = [count('Y'), count('M'), count('D')];
  if (years >= 2) return translate('cardLibrary.membership.tenure.years', { count: years });
  if (years === 1 || days >= YEAR_FROM_DAYS) return translate('cardLibrary.membership.tenure.annual');
  if (months >= 2) return translate('cardLibrary.membership.tenure.months', { count: months });
  if (months === 1 || days >= MONTH_FROM_DAYS) return translate('cardLibrary.membership.tenure.monthly');
  return translate('cardLibrary.membership.tenure.days', { count: days });
}
