import { cardLibrary } from '@/core/i18n/tables/en/cardLibrary';
import type { Translate } from '@/core/i18n/translate';

/** A month and a year, less the days that brands leave out. */
const MONTH_FROM_DAYS = 25;
const YEAR_FROM_DAYS = 350;

const ENGLISH = cardLibrary.membership.tenure;

function readPeriod(tenure: string): [keyof typeof ENGLISH, count?: number] {
  const count = (unit: string): number => Number(new RegExp(`(\\d+)${unit}`).exec(tenure)?.[1] ?? 0);
  const [years, months, days] = [count('Y'), count('M'), count('D')];
  if (years >= 2) return ['years', years];
  if (years === 1 || days >= YEAR_FROM_DAYS) return ['annual'];
  if (months >= 2) return ['months', months];
  if (months === 1 || days >= MONTH_FROM_DAYS) return ['monthly'];
  return ['days', days];
}

/** How long a membership lasts, as it stands beside its price: "/year", "monthly", "/6 mo". English without a translation. */
export function formatTenurePeriod(tenure?: string, translate?: Translate): string {
  const [key, count] = tenure ? readPeriod(tenure) : (['year'] as const);
  if (!translate) return ENGLISH[key].replace('{{count}}', String(count));
  return translate(`cardLibrary.membership.tenure.${key}`, count === undefined ? undefined : { count });
}
