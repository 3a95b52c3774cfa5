/** A line of a bag as the server wants it: with what was chosen, and without what could have been. */
import { roundToCurrency } from '@/core/money/money';
import { roundToDecimal } from '@/core/util/numbers';
import { getText, type PlainObject } from '@/core/util/objects';
import { configuredUnitPrice, isChosen, taxOf } from '../bag/prices';
import type { BagItem, BagRecord, ChoiceGroup, ChoiceValue } from '../bagRecord';
import type { OrderItem } from '../orders';

const chosenIn = ({ values }: ChoiceGroup): readonly ChoiceValue[] =>
  (values ?? []).filter((value) => value && isChosen(value));

function filterOptions(options: readonly ChoiceGroup[] | null | undefined): ChoiceGroup[] {
  return (options ?? []).flatMap((group): ChoiceGroup[] => {
    const values = chosenIn(group).map(({ selected: _selected, ...value }) => value);
    if (values.length > 0) return [{ ...group, values }];
    // A note to the kitchen has no values.
    return getText(group, 'value') ? [group] : [];
  });
}

/** Equal products that were chosen in several groups are one line, as long as they are wanted in the same way. */
function flattenBundles(bundles: readonly ChoiceGroup[] | null | undefined): PlainObject[] {
  const lines = new Map<string, PlainObject & { quantity: number }>();
  for (const value of (bundles ?? []).flatMap(chosenIn)) {
    const { title, sku, kind, images, quantity = 1, price, unitPrice = price } = value;
    const options = filterOptions(value.options);
    const key = `${sku ?? title}:${options.length > 0 ? JSON.stringify(options) : ''}`;
    const known = lines.get(key);
    if (known) known.quantity += quantity;
    else {
      const prices = unitPrice === undefined ? {} : { unitPrice, price };
      lines.set(key, { title, sku, kind, images, quantity, ...(options.length > 0 && { options }), ...prices });
    }
  }
  return [...lines.values()];
}

function slotOf({ kind, metadata = {} }: BagItem): PlainObject | undefined {
  const { slotId: id, bookingStart: start, bookingEnd: end, duration } = metadata;
  if (kind !== 'booking' || !(start || id)) return undefined;
  return Object.fromEntries(Object.entries({ id, start, end, duration }).filter(([, value]) => value !== undefined));
}

export function orderLine(item: BagItem, { taxes, taxIncluded, currency }: BagRecord): OrderItem {
  const custom = slotOf(item);
  const unitPrice = item.unitPrice === undefined ? item.price : configuredUnitPrice(item);
  return {
    ...item,
    // A third of a price has no end; without this, neither would a sum of binary fractions.
    unitPrice: roundToDecimal(unitPrice, 6),
    options: filterOptions(item.options),
    bundles: flattenBundles(item.bundles),
    tax: roundToCurrency(taxOf(item.price, taxes, taxIncluded), currency),
    discount: item.discount ?? { amount: 0, allocations: [] },
    status: item.status ?? {},
    kind: getText(item, 'kind') || 'product',
    ...(custom && { custom }),
  };
}
