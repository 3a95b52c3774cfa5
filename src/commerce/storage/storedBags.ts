/** The bags of a card as its record keeps them: a list, and the name of the one in use. */

import { parseValueToDate } from '@/core/time/dateValues';
import { getText, getValue, objectsIn, type PlainObject } from '@/core/util/objects';

const storedBagsOf = (data: unknown): readonly PlainObject[] => objectsIn(getValue(data, 'bags'));

export const findStoredBag = (data: unknown, name: string): PlainObject | undefined =>
  storedBagsOf(data).find((bag) => getText(bag, 'name') === name);

/** Its time has come, and isn't over. */
export function isValidBag(bag: PlainObject, now = Date.now()): boolean {
  const start = parseValueToDate(bag.startTime);
  return !(start && start.getTime() > now) && !isExpired(bag, now);
}

export function isExpired({ endTime }: PlainObject, now = Date.now()): boolean {
  const end = parseValueToDate(endTime);
  return Boolean(end && end.getTime() < now);
}
