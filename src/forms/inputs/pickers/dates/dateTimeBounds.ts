/** Between which moments a date can be chosen, and how the chosen one is stored. */

import { logger } from '@/core/log/logger';
import { type DateValueType, isValidDate, toDateDetail } from '@/core/time/dateValues';
import { dateToHhmm } from '@/core/time/hourMinute';
import { readTime } from '@/core/time/readTime';
import type { JsonSchema } from '@/forms/definition/jsonSchema';
import type { DateTimeConfig } from '@/forms/inputs/kit/inputConfigs';

const log = logger('DateTimeInput');

function momentOf(value: unknown): Date | undefined {
  const date = new Date(readTime(value));
  return isValidDate(date) ? date : undefined;
}

/** The first or last day of the year in which somebody was born who is so old now. */
function birthBound(age: number | undefined, month: number, day: number): Date | undefined {
  if (age === undefined) return undefined;
  const date = new Date();
  date.setFullYear(date.getFullYear() - age, month, day);
  return date;
}

const USUAL_AGE = 30;

/**
 * Where the choice of a day begins that nobody has chosen yet. A birth begins among grown-ups: today, or
 * the last day that can be chosen, would be far away for nearly everybody, and too young for some forms.
 */
export const firstShown = ({ birthDate }: JsonSchema = {}): Date | undefined =>
  birthBound(birthDate && USUAL_AGE, 0, 1);

export function boundsOf({ min, max }: DateTimeConfig, schema: JsonSchema = {}): { min?: Date; max?: Date } {
  const { formatMinimum, formatMaximum, birthDate } = schema;
  return {
    min: momentOf(min ?? formatMinimum) ?? birthBound(birthDate?.maxAge, 0, 1),
    max: momentOf(max ?? formatMaximum) ?? birthBound(birthDate?.minAge, 11, 31),
  };
}

export type StoredKind = 'string' | 'object';

export function storedMoment(
  date: Date,
  type: DateValueType,
  { kind, timeStamp }: { readonly kind: StoredKind; readonly timeStamp?: DateTimeConfig['timeStamp'] },
): unknown {
  if (kind === 'object') {
    if (type === 'date') return toDateDetail(date);
    log.warn(`DateObject output for type '${type}' is not standard, returning ISO string.`);
    return date.toISOString();
  }
  if (type === 'time') return dateToHhmm(date);
  const moment = new Date(date);
  if (type === 'date' && timeStamp === 'start') moment.setHours(0, 0, 0, 0);
  if (type === 'date' && timeStamp === 'end') moment.setHours(23, 59, 59, 999);
  return moment.toISOString();
}
