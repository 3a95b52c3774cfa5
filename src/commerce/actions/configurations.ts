/**
 * One product, chosen in several ways, is a line of the bag for each way: two coffees with milk and one
 * without are two lines.
 */
import { numberIn, recordsIn } from '@/actions/command/data';
import { getText, getValue, type PlainObject } from '@/core/util/objects';
import { signatureOf } from '../bag/sameThing';
import { filterSelectedOptions, normalizeVariantId } from './incomingItems';

interface Choice {
  readonly options: unknown;
  readonly quantity: number;
}

/** Equal choices together, in the order in which each was first made. */
function groupConfigurationsByOptions(item: PlainObject): Choice[] {
  const groups = new Map<string, Choice>();
  for (const configuration of recordsIn(item, 'configurations')) {
    const options = getValue(configuration, 'options');
    const signature = signatureOf(filterSelectedOptions(options));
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
