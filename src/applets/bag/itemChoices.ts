/** How the person wants what a page puts into their bag. */
import { getField, getText, type PlainObject } from '@/core/util/objects';
import type { ProductChoice, ProductConfigurator } from '@/shared/bag/productConfigurator';

/** More than anybody orders, where the shop doesn't say how many it has. */
const MOST = 99;

interface ChosenItem extends ProductChoice {
  readonly quantity: number;
}

const isFilled = (list: unknown): boolean => Array.isArray(list) && list.length > 0;

export const isConfigurable = ({ options, bundles }: PlainObject): boolean => isFilled(options) || isFilled(bundles);

/** Equal choices together, in the order in which each was first made. What a choice leaves out stays as the page has it. */
function groupChoices(choices: readonly ProductChoice[], item: PlainObject): ChosenItem[] {
  const groups = new Map<string, ChosenItem>();
  for (const { options = item.options, bundles = item.bundles } of choices) {
    const key = JSON.stringify([options, bundles]);
    groups.set(key, { options, bundles, quantity: (groups.get(key)?.quantity ?? 0) + 1 });
  }
  return [...groups.values()];
}

/** Nothing when the person wants none after all. */
export async function askForChoices(
  item: PlainObject,
  currencyCode: string,
  configurator: ProductConfigurator,
): Promise<readonly ChosenItem[]> {
  const form = configurator.prepare(item, currencyCode);
  const quantity = getField(item, 'quantity', 'number') ?? 1;
  if (form.fields.length === 0) return [{ options: item.options, bundles: item.bundles, quantity }];
  const instances = await configurator.show({
    ...form,
    title: getText(item, 'title'),
    imageUrl: getText(item, 'images.0'),
    basePrice: getField(item, 'unitPrice', 'number') ?? getField(item, 'price', 'number') ?? 0,
    currencyCode,
    quantityConfig: { min: 1, max: getField(item, 'status.inventory', 'number') ?? MOST, default: quantity },
  });
  const choices = (instances ?? []).map(({ formValues }) => configurator.readChoice(formValues, form.fields));
  return groupChoices(choices, item);
}
