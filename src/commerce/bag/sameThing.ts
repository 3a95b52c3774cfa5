/** Which line of a bag one more thing counts up: one of the same thing, wanted in the same way, at the same price. */
import { getText, objectsIn, type PlainObject } from '@/core/util/objects';
import type { BagItem } from '../bagRecord';
import { keyOf, valueIdOf } from '../configurator/rules/itemConfig';
import { configuredUnitPrice, isChosen } from './prices';

const chosenIn = (groups: unknown): unknown[] =>
  objectsIn(groups).flatMap((group) => {
    const values = objectsIn(group.values)
      .filter(isChosen)
      .map((value: PlainObject) => [
        String(valueIdOf(value)),
        value.quantity ?? 1,
        ...chosenIn(value.options),
        ...chosenIn(value.bundles),
      ]);
    // A note to the kitchen has no values.
    const chosen = values.length > 0 ? values : getText(group, 'value');
    return chosen ? [[keyOf(group), chosen]] : [];
  });

/** The same text for the same choice, whatever else the shop writes beside it. Empty where nothing is chosen. */
export function signatureOf(groups: unknown): string {
  const chosen = chosenIn(groups);
  return chosen.length > 0 ? JSON.stringify(chosen) : '';
}

type Thing = Pick<BagItem, 'id'> & Partial<BagItem>;

const PRODUCT = ['productId', 'variantId', 'sku', 'kind'] as const;
/** What one of them doesn't say is no difference. */
const isSameProduct = (line: BagItem, item: Thing): boolean =>
  line.title === item.title && PRODUCT.every((name) => !line[name] || !item[name] || line[name] === item[name]);

const isWantedAlike = (line: BagItem, item: Thing): boolean =>
  (['options', 'bundles'] as const).every((name) => signatureOf(line[name]) === signatureOf(item[name])) &&
  (item.unitPrice === undefined || configuredUnitPrice(line) === configuredUnitPrice(item));

/** Made of what was chosen when the line began; that may have changed since. */
const isMadeOfChoices = (id: string): boolean => id.startsWith('item_');

export function findLineOf(item: Thing, lines: readonly BagItem[]): BagItem | undefined {
  const named = lines.find(({ id }) => id === item.id);
  if (named && isWantedAlike(named, item)) return named;
  // Whoever gives a thing an id of its own wants to find it by that.
  const isAnywhere = named !== undefined || isMadeOfChoices(item.id);
  return lines.find((line) => (isAnywhere || line.injected) && isSameProduct(line, item) && isWantedAlike(line, item));
}
