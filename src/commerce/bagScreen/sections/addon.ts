/**
 * What the person can add to the bag as a whole, by a form of the brand: its lists name the things by their ids,
 * and a text in it is a note to all of them.
 */
import { generateId } from '@/core/util/ids';
import { asText, getField, getText, getValue, isObject, objectsIn, type PlainObject } from '@/core/util/objects';
import type { FormDefinition } from '@/forms/definition/formDefinition';
import { flattenFormElements, processFormDefinition } from '@/forms/definition/processFormDefinition';
import { mapViewElements } from '@/forms/definition/viewElements';
import { INPUT_TYPE_CONFIG_MAP, InputType } from '@/forms/inputs/kit/inputTypes';
import { isSelectionInput, isTextInput } from '@/forms/values/inputFacts';
import type { AddonItem, BagAddon } from '../../bagRecord';

const NOTE = 'note';

interface Field {
  readonly name: string;
  readonly type: InputType;
  /** Of the things that it offers. */
  readonly ids: readonly string[];
}

const idOf = (value: unknown): string => (typeof value === 'number' ? String(value) : (asText(value) ?? ''));

function idsIn(element: PlainObject): readonly string[] {
  const key = INPUT_TYPE_CONFIG_MAP[element.type as InputType];
  const items =
    isSelectionInput(asText(element.type)) && key ? getField(element, `inputConfigs.${key}.items`, 'list') : [];
  return (items ?? []).map(idOf).filter(Boolean);
}

const fieldsOf = (form: FormDefinition): Field[] =>
  flattenFormElements(processFormDefinition(form).view.elements).map((field) => ({
    name: field.name,
    type: field.type as InputType,
    ids: idsIn({ ...field }),
  }));

/** Its texts begin where those of the other fields do. */
const LIST_STYLES = {
  labelContainer: { marginTop: '$theme.spacing.md' },
  inputStyles: { optionsContainer: { paddingHorizontal: 0 } },
};

/** Fills in what the things are called, what they cost and how they look. */
export function enrichAddonForm(
  form: FormDefinition,
  items: readonly AddonItem[],
  formatPrice: (price: number) => string,
): FormDefinition {
  const toOption = (id: string) => {
    const item = items.find(({ variantId }) => idOf(variantId) === id);
    const price = item?.unitPrice ?? 0;
    return item
      ? [
          {
            label: item.title,
            value: id,
            tip: price > 0 ? `+${formatPrice(price)}` : undefined,
            image: getText(item, 'images.0'),
          },
        ]
      : [];
  };
  const elements = mapViewElements(form.view?.elements ?? [], (element) => {
    const ids = isObject(element) ? idsIn(element) : [];
    const key = isObject(element) ? INPUT_TYPE_CONFIG_MAP[element.type as InputType] : undefined;
    if (!isObject(element) || !key || ids.length === 0) return undefined;
    const config = { ...getField(element, `inputConfigs.${key}`, 'object'), options: ids.flatMap(toOption) };
    return {
      ...element,
      styles: { ...LIST_STYLES, ...getField(element, 'styles', 'object') },
      inputConfigs: { [key]: config },
    };
  });
  return { ...form, view: { ...form.view, elements } };
}

function choiceOf(type: InputType, chosen: readonly AddonItem[]): unknown {
  const ids = chosen.map(({ variantId }) => idOf(variantId));
  if (type === InputType.RADIO_LIST) return ids[0];
  if (type === InputType.QUANTITY_LIST) {
    return chosen.map(({ variantId, quantity = 1 }) => ({ option: idOf(variantId), quantity }));
  }
  if (type !== InputType.DYNAMIC_LIST) return ids;
  return chosen.flatMap(({ variantId, quantity = 1 }) =>
    Array.from({ length: Math.max(1, quantity) }, () => ({ id: generateId(), option: idOf(variantId) })),
  );
}

export const noteOf = (item: AddonItem): string | undefined =>
  getText(
    objectsIn(item.properties).find(({ name }) => name === NOTE),
    'value',
  );

/** What is chosen already. */
export function buildAddonDefaults(addon: BagAddon | undefined, form: FormDefinition): PlainObject | undefined {
  if (!addon?.items.length) return undefined;
  const note = addon.items.map(noteOf).find(Boolean);
  const values = fieldsOf(form).flatMap(({ name, type, ids }): Array<readonly [string, unknown]> => {
    const chosen = addon.items.filter(({ variantId }) => ids.includes(idOf(variantId)));
    if (chosen.length > 0) return [[name, choiceOf(type, chosen)]];
    return isTextInput(type) && note ? [[name, note]] : [];
  });
  return Object.fromEntries(values);
}

function* chosenIn({ type, ids }: Field, value: unknown): Generator<readonly [id: string, quantity: number]> {
  const entries: readonly unknown[] = Array.isArray(value) ? value : [value];
  for (const entry of entries) {
    const id = idOf(isObject(entry) ? entry.option : entry);
    const quantity = type === InputType.QUANTITY_LIST ? (getField(entry, 'quantity', 'number') ?? 0) : 1;
    if (ids.includes(id) && quantity > 0) yield [id, quantity];
  }
}

/** Null when nothing is chosen. `lineCount` is for what each line of the bag gets one of. */
export function buildAddon(
  values: PlainObject,
  form: FormDefinition,
  offered: readonly AddonItem[],
  lineCount: number,
): BagAddon | null {
  const fields = fieldsOf(form);
  const quantities = new Map<string, number>();
  for (const field of fields) {
    for (const [id, quantity] of chosenIn(field, getValue(values, field.name))) {
      quantities.set(id, (quantities.get(id) ?? 0) + quantity);
    }
  }
  const note = fields
    .filter(({ type }) => isTextInput(type))
    .map(({ name }) => asText(values[name])?.trim())
    .find(Boolean);
  const items = [...quantities].flatMap(([id, chosen]) => {
    const item = offered.find(({ variantId }) => idOf(variantId) === id);
    if (!item) return [];
    const quantity = item.targetSelection === 'each' ? lineCount : chosen;
    const unitPrice = item.unitPrice ?? 0;
    return [
      {
        ...item,
        quantity,
        unitPrice,
        price: unitPrice * quantity,
        ...(note && { properties: [{ name: NOTE, value: note }] }),
      },
    ];
  });
  return items.length > 0 ? { price: items.reduce((sum, { price }) => sum + price, 0), items } : null;
}
