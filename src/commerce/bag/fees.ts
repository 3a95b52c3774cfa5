/** Fees that depend on the day and the hour: a holiday's surcharge, a cheaper afternoon. */
import { dateToHhmm, toIsoDay } from '@/core/time/hourMinute';
import { convertToTimezone } from '@/core/time/timeZone';
import { isLateNightPeriod, isTimeInRange } from '@/places/openingHours';
import type { Fee, FeeConfig, WeeklyPeriod } from '../policy/bagPolicy';

/** The small hours belong to the night that began the day before. */
function holds({ open, close }: WeeklyPeriod, date: Date): boolean {
  const time = dateToHhmm(date);
  const isLate = isLateNightPeriod(open.time, close.time);
  const isAfterMidnight = isLate && isTimeInRange(time, 0, close.time);
  const began = toIsoDay((date.getDay() + (isAfterMidnight ? 6 : 0)) % 7);
  return open.day === began && isTimeInRange(time, open.time, close.time, isLate);
}

const numberOf = ({ year, month, day }: { year: number; month: number; day: number }): number =>
  year * 10_000 + month * 100 + day;

/** The fee that applies at the moment; none when no rule of the document speaks of it. */
export function resolveFeeConfig(config: FeeConfig | null | undefined, now: Date, timeZone?: string): Fee | undefined {
  if (!config) return undefined;
  if (config.type != null || config.value != null) return config;
  const local = convertToTimezone(now, timeZone);
  const today = numberOf({ year: local.getFullYear(), month: local.getMonth() + 1, day: local.getDate() });
  const ofDay = config.schedule?.find(({ from, to }) => numberOf(from) <= today && today <= numberOf(to));
  if (ofDay) return ofDay.fee;
  const ofHour = config.periods?.find(({ periods }) => periods?.some((period) => holds(period, local)));
  return (ofHour ? ofHour.fee : config.base) ?? undefined;
}

/** The place's own fee wins over that of the bag's rules. */
export const resolveEffectiveFee = (
  policyFee: FeeConfig | null | undefined,
  placeFee: FeeConfig | null | undefined,
  now: Date,
  timeZone?: string,
): Fee | undefined => resolveFeeConfig(placeFee, now, timeZone) ?? resolveFeeConfig(policyFee, now, timeZone);
