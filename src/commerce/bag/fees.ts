/** Fees that depend on the day and the hour: a holiday's surcharge, a cheaper afternoon. */
import { convertToTimezone } from '@/core/time/timeZone';
import type { Fee, FeeConfig, WeeklyPeriod } from '../bagPolicy';

/** Sunday counts as 7, not as 0. */
const weekdayOf = (date: Date): number => date.getDay() || 7;
const dayBefore = (day: number): number => (day === 1 ? 7 : day - 1);

function holds({ open, close }: WeeklyPeriod, date: Date): boolean {
  const day = weekdayOf(date);
  const time = date.getHours() * 100 + date.getMinutes();
  const runsPastMidnight = close.time < open.time && close.time !== 0;
  if (!runsPastMidnight) return open.day === day && time >= open.time && time < close.time;
  return (open.day === day && time >= open.time) || (open.day === dayBefore(day) && time < close.time);
}

const numberOf = ({ year, month, day }: { year: number; month: number; day: number }): number =>
  year * 10_000 + month * 100 + day;

/** The fee that applies at the moment; none when no rule of the document speaks of it. */
export function resolveFeeConfig(config: FeeConfig | null | undefined, now: Date, timeZone?: string): Fee | undefined {
  if (!config) return undefined;
  if (config.type != null || config.value != null) return config;
  const local = timeZone ? convertToTimezone(now, timeZone) : now;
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
