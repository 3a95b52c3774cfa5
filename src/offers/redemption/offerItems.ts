/** Whether the items of a bag or an order are those that an offer is for. */
import type { PlainObject } from '@/core/util/objects';

type Items = readonly PlainObject[] | null | undefined;

/** The most exact name that the given item has decides. */
function isSame(given: PlainObject, offered: PlainObject): boolean {
  const name = ['sku', 'variantId'].find((field) => given[field]) ?? 'id';
  return given[name] === offered[name];
}

export const findOfferItem = (item: PlainObject | null | undefined, offered: Items = []): PlainObject | null =>
  (item && offered?.find((candidate) => isSame(item, candidate))) ?? null;

export const matchOfferItems = (items: Items, offered: Items): boolean =>
  (items ?? []).every((item) => findOfferItem(item, offered) !== null);

/** The items with what the offer knows of them. */
export const completeOfferItems = (items: Items, offered: Items): PlainObject[] =>
  (items ?? []).map((item) => ({ ...findOfferItem(item, offered), ...item }));
