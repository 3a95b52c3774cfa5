/**
 * One product, chosen in several ways, is a line of the bag for each way: two coffees with milk and one
 * without are two lines.
 */
import { numberIn, recordsIn } from '@/actions/command/data';
import { getText, getValue, type PlainObject } from '@/core/util/objects';
import type { Bag } from '@/shared/bag/bagService';
import { filterSelectedOptions, type IncomingItem, normalizeVariantId } from './incomingItems';

const nameOf = (value: PlainObject, fields: readonly string[]): unknown =>
  fields.map((field) => value[field]).find(Boolean);

/** The same text for the same choice, whatever else the shop writes beside it. Empty where nothing is chosen. */
export function getOptionsSignature(options: unknown): string {
  const choices = filterSelectedOptions(options).map((group) => [
    nameOf(group, ['key', 'id', 'name']),
    recordsIn(group, 'values').map((value) => [nameOf(value, ['id', 'title', 'name']), value.quantity ?? 1]),
  ]);
  return choices.length > 0 ? JSON.stringify(choices) : '';
}

const signatureOf = (item: object): string =>
  ['options', 'bundles'].map((groups) => getOptionsSignature(getValue(item, groups))).join();

interface Choice {
  readonly options: unknown;
  readonly quantity: number;
}

/** Equal choices together, in the order in which each was first made. */
function groupConfigurationsByOptions(item: PlainObject): Choice[] {
  const groups = new Map<string, Choice>();
  for (const configuration of recordsIn(item, 'configurations')) {
    const options = getValue(configuration, 'options');
    const signature = getOptionsSignature(options);
    const known = groups.get(signature) ?? { options, quantity: 0 };
    const quantity = known.quantity + (numberIn(configuration, 'quantity') ?? 1);
    groups.set(signature, { ...known, quantity });
  }
  return [...groups.values()];
}

const stockKeyOf = (item: PlainObject): string =>
  getText(item, 'sku') || normalizeVariantId(item.variantId) || getText(item, 'id') || '';

function expandItem(item: PlainObject, startIndex: number): PlainObject[] {
  const groups = groupConfigurationsByOptions(item);
  if (groups.length === 0) return [item];
  const { configurations: _chosen, ...rest } = item;
  return groups.map((group, at) => ({
    ...rest,
    ...group,
    ...(groups.length > 1 && { id: `${stockKeyOf(item)}-${startIndex + at}` }),
  }));
}

/** Numbered through the whole list. */
export function expandItemsByConfigurations(items: readonly PlainObject[]): PlainObject[] {
  const expanded: PlainObject[] = [];
  for (const item of items) expanded.push(...expandItem(item, expanded.length));
  return expanded;
}

/** A line counts up only with the same choice; another choice gets a line of its own. */
export function withOwnLine(item: IncomingItem, bag: Bag): IncomingItem {
  const choice = signatureOf(item);
  const isTaken = (id: string): boolean => {
    const line = bag.items.find((held) => held.id === id);
    return line !== undefined && signatureOf(line) !== choice;
  };
  let { id } = item;
  for (let at = 0; isTaken(id); at += 1) id = `${stockKeyOf(item)}-${at}`;
  return { ...item, id };
}
