/** The bags of a card as its record keeps them: a list, and the name of the one in use. */

import { parseValueToDate } from '@/core/time/dateValues';
import { isAhead, isOver } from '@/core/time/period';
import { getText, getValue, objectsIn, type PlainObject } from '@/core/util/objects';

const storedBagsOf = (data: unknown): readonly PlainObject[] => objectsIn(getValue(data, 'bags'));

export const findStoredBag = (data: unknown, name: string): PlainObject | undefined =>
  storedBagsOf(data).find((bag) => getText(bag, 'name') === name);

/** Its time has come, and isn't over. */
export function isValidBag(bag: PlainObject, now = Date.now()): boolean {
  return !isAhead(parseValueToDate(bag.startTime), now) && !isExpired(bag, now);
}

export function isExpired({ endTime }: PlainObject, now = Date.now()): boolean {
  return isOver(parseValueToDate(endTime), now);
}
