/** The bags of a card as its record keeps them: a list, and the name of the one in use. */

import { parseValueToDate } from '@/core/time/dateValues';
import { getText, getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import { type WidgetDataRepositoryService, WidgetDataType } from '@/data/repositories/widgetData';

const storedBagsOf = (data: unknown): readonly PlainObject[] => objectsIn(getValue(data, 'bags'));

export const findStoredBag = (data: unknown, name: string): PlainObject | undefined =>
  storedBagsOf(data).find((bag) => getText(bag, 'name') === name);

export function isExpired({ endTime }: PlainObject, now = Date.now()): boolean {
  const end = parseValueToDate(endTime);
  return Boolean(end && end.getTime() < now);
}

function isValidBag(bag: PlainObject, now = Date.now()): boolean {
  const start = parseValueToDate(bag.startTime);
  return !isExpired(bag, now) && !(start && start.getTime() > now);
}

/** Makes a bag the card's current one. What the card's icon counts no longer holds when that bag is out of its time. */
export async function switchStoredBag(
  owner: { readonly cardId: string; readonly personId: string },
  name: string,
  repository: Pick<WidgetDataRepositoryService, 'findByKeyAndCardId' | 'addFields'>,
): Promise<PlainObject> {
  const key = WidgetDataType.BAG;
  const record = await repository.findByKeyAndCardId(key, owner.cardId);
  const known = findStoredBag(record?.data, name);
  const data = { current: name, ...(!known && { bags: [...storedBagsOf(record?.data), { name }] }) };
  const badge = known && !isValidBag(known) ? { badge: null } : {};
  await repository.addFields({ key, ...owner, data, visible: true, ...badge });
  return known ? { name, items: known.items, totalPrice: known.totalPrice } : { name };
}
