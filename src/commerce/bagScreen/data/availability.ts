/**
 * What a shop says it has too little of, told to the lines that want it. Whoever has changed a line since then
 * has seen it: that line takes its part first.
 */
import { getText, type PlainObject } from '@/core/util/objects';
import type { Bag } from '../../bag';
import { isChosen } from '../../bag/prices';
import type { BagItem, ChoiceGroup, ChoiceValue } from '../../bagRecord';
import { valueIdOf } from '../../configurator/rules/itemConfig';
import { roomFor } from '../../policy/quantities';

interface Claim {
  readonly item: BagItem;
  /** Of a product in a bundle. */
  readonly value?: ChoiceValue;
  readonly quantity: number;
}

interface Shortage {
  /** What is left for it, perhaps less than nothing. */
  readonly remaining: number;
}

const valuesIn = (bundles: BagItem['bundles']): ChoiceValue[] =>
  (bundles ?? []).flatMap((group: ChoiceGroup) => group.values ?? []);

const keyOf = ({ id }: BagItem, value?: ChoiceValue): string => (value ? `${id}:${valueIdOf(value)}` : id);

function claimsOn(sku: string, items: readonly BagItem[]): Claim[] {
  return items.flatMap((item): Claim[] => {
    const bundled = valuesIn(item.bundles)
      .filter((value) => getText(value, 'sku') === sku && isChosen(value))
      .map((value) => ({ item, value, quantity: (value.quantity ?? 1) * item.quantity }));
    return item.sku === sku ? [{ item, quantity: item.quantity }, ...bundled] : bundled;
  });
}

const isConfirmed = ({ item }: Claim, setAt: string): boolean => Date.parse(item.modifiedAt ?? '') > Date.parse(setAt);
const sumOf = (claims: readonly Claim[]): number => claims.reduce((sum, { quantity }) => sum + quantity, 0);

/** The lines and bundled products that can't be had as they are. */
export function findShortages({ inventory = {}, items }: Pick<Bag, 'inventory' | 'items'>): Map<string, Shortage> {
  const shortages = new Map<string, Shortage>();
  for (const [sku, { supply, setAt }] of Object.entries(inventory)) {
    const claims = claimsOn(sku, items);
    const waiting = claims.filter((claim) => !isConfirmed(claim, setAt));
    const remaining = supply - sumOf(claims.filter((claim) => isConfirmed(claim, setAt)));
    if (remaining > 0 && sumOf(waiting) <= remaining) continue;
    for (const { item, value } of waiting) shortages.set(keyOf(item, value), { remaining });
  }
  return shortages;
}

type Rules = Pick<Bag, 'items' | 'policy'>;

/** How many of a line there can be, when all others keep what they have. */
export function mostOf(bag: Rules & Pick<Bag, 'inventory'>, item: BagItem): number | undefined {
  const most = Math.min(stockFor(bag, item) ?? Number.POSITIVE_INFINITY, roomFor(item, bag.items, bag.policy));
  return Number.isFinite(most) ? most : undefined;
}

function stockFor({ inventory = {}, items }: Pick<Bag, 'inventory' | 'items'>, item: BagItem): number | undefined {
  const known = item.sku ? inventory[item.sku] : undefined;
  if (!known || !item.sku) return undefined;
  const others = claimsOn(item.sku, items).filter(
    (claim) => claim.item.id !== item.id && isConfirmed(claim, known.setAt),
  );
  return Math.max(0, known.supply - sumOf(others));
}

const inventoryOf = ({ remaining }: Shortage): number => Math.max(0, remaining);

/** A line without shortages is the same object as before. */
export function markShortages(item: BagItem, shortages: ReadonlyMap<string, Shortage>): BagItem {
  const own = shortages.get(keyOf(item));
  const isAffected = valuesIn(item.bundles).some((value) => shortages.has(keyOf(item, value)));
  if (!own && !isAffected) return item;
  const markValue = (value: ChoiceValue): ChoiceValue => {
    const shortage = shortages.get(keyOf(item, value));
    return shortage ? { ...value, inventory: inventoryOf(shortage), isShort: true } : value;
  };
  const bundles = item.bundles?.map((group) => ({ ...group, values: group.values?.map(markValue) }));
  const inventory = own && inventoryOf(own);
  return { ...item, bundles, ...(own && { status: { inventory, ...(inventory === 0 && { soldout: true }) } }) };
}

interface AffectedValues {
  readonly soldOut: readonly (string | number)[];
  readonly low: readonly (string | number)[];
}

/** Ids of what is chosen in bundles and short. Of a thing that is chosen twice, each time may be one too many. */
export function findAffectedValues({ bundles }: Pick<BagItem, 'bundles'>): AffectedValues {
  const marked = valuesIn(bundles).filter((value) => isChosen(value) && value.isShort === true);
  const idsOf = (values: readonly PlainObject[]) => [...new Set(values.map(valueIdOf))];
  return {
    soldOut: idsOf(marked.filter(({ inventory }) => Number(inventory) <= 0)),
    low: idsOf(marked.filter(({ inventory }) => Number(inventory) > 0)),
  };
}
