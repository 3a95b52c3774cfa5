/**
 * What can be chosen of a product, as shops write it. Groups go by their key, name or title, whichever there
 * is, and so do the values in them; lists may be missing, and numbers may be texts.
 */
import { getField, getText, getValue, objectsIn, type PlainObject } from '@/core/util/objects';
import type { ChoiceGroup, ChoiceValue } from '../../bagRecord';

/** Options belong to the product itself, bundles bring other products along. */
export interface ItemConfig {
  readonly options: readonly ChoiceGroup[];
  readonly bundles: readonly ChoiceGroup[];
}

const asId = (value: unknown): string | number | undefined =>
  typeof value === 'string' || typeof value === 'number' ? value : undefined;

const firstOf = (record: PlainObject, names: readonly string[]): string | number | undefined =>
  names.map((name) => asId(record[name])).find((value) => value !== undefined);

export const keyOf = (group: PlainObject): string => String(firstOf(group, ['key', 'name', 'title']) ?? '');

/** Its label stands in where a value has no id at all. */
export const valueIdOf = (value: PlainObject): string | number =>
  firstOf(value, ['value', 'id', 'sku', 'name', 'title']) ?? '';

export const labelOf = (record: PlainObject, fallback: string | number = ''): string =>
  String(firstOf(record, ['title', 'name']) ?? fallback);

/** Ids come back from forms and servers as texts, too. */
export const isSameId = (one: unknown, other: unknown): boolean => String(one) === String(other);

/** Each value once: the first of those with the same id. */
export function valuesOf(group: PlainObject): ChoiceValue[] {
  const values = objectsIn(group.values);
  return values.filter((value, at) => values.findIndex((other) => isSameId(valueIdOf(other), valueIdOf(value))) === at);
}

export const isSoldOut = (value: PlainObject): boolean =>
  value.available === false || (getField(value, 'inventory', 'number') ?? 1) <= 0;

export const configOf = (item: unknown): ItemConfig => ({
  options: objectsIn(getValue(item, 'options')),
  bundles: objectsIn(getValue(item, 'bundles')),
});

const isRequired = (group: PlainObject): boolean =>
  group.required === true || (getField(group, 'min', 'number') ?? 0) > 0;

/** A text or another preset counts as well: without it, what was typed once would be lost. */
const hasChoice = (group: PlainObject): boolean =>
  valuesOf(group).some(({ selected }) => selected === true) || Boolean(group.value);

/**
 * Beside its bundles a product stands as one more of them, the first, whose only value carries its options:
 * so each product of a menu is configured alike. Undefined where there are only options or only bundles.
 */
export function mainBundleOf(item: PlainObject): ChoiceGroup | undefined {
  const { options, bundles } = configOf(item);
  if (options.length === 0 || bundles.length === 0) return undefined;
  const title = getText(item, 'title') ?? 'Item';
  const required = options.some(isRequired);
  return {
    key: String(firstOf(item, ['sku', 'variantId', 'productId', 'title']) || 'main'),
    title,
    required,
    min: required ? 1 : 0,
    max: 1,
    unique: true,
    isMainOptionsBundle: true,
    values: [
      {
        title,
        sku: item.sku,
        kind: item.kind,
        images: item.images ?? [],
        options,
        quantity: 1,
        selected: options.some(hasChoice),
      },
    ],
  };
}

export function buildItemConfigWithMainBundle(item: PlainObject): ItemConfig {
  const config = configOf(item);
  const main = mainBundleOf(item);
  return main ? { options: [], bundles: [main, ...config.bundles] } : config;
}
