/**
 * Writes the choices of a form into the product's own lists. The form decides only what is chosen, how often
 * and with which choices in turn. All else that the shop wrote stays: prices, stocks, groups without a choice.
 */
import { asText, getField, objectsIn, type PlainObject } from '@/core/util/objects';
import { type Instance, instancesOf } from '@/forms/inputs/dynamicList/instances';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { choicesPrice } from '../../bag/prices';
import type { ChoiceGroup, ChoiceValue } from '../../bagRecord';
import { optionTypeOf } from './fields';
import { configOf, type ItemConfig, isSameId, keyOf, mainBundleOf, valueIdOf, valuesOf } from './itemConfig';

const mark = (value: ChoiceValue, quantity: number): ChoiceValue => ({ ...value, selected: quantity > 0, quantity });

function configure(value: ChoiceValue, { config }: Instance): ChoiceValue {
  const { options, bundles } = configOf(value);
  return {
    ...mark(value, 1),
    ...(config && options.length > 0 && { options: chooseOptions(options, config) }),
    ...(config && bundles.length > 0 && { bundles: chooseBundles(bundles, config) }),
  };
}

/** How often a value is chosen in a list that isn't made of instances. */
function countOf(value: ChoiceValue, choice: unknown, type: InputType): number {
  const id = valueIdOf(value);
  const chosen: readonly unknown[] = Array.isArray(choice) ? choice : [choice];
  if (type !== InputType.QUANTITY_LIST)
    return chosen.some((entry) => entry !== undefined && isSameId(entry, id)) ? 1 : 0;
  return (
    getField(
      objectsIn(chosen).find(({ option }) => isSameId(option, id)),
      'quantity',
      'number',
    ) ?? 0
  );
}

/** A preset would come back as soon as nothing is chosen. */
const withoutPreset = ({ value: _preset, ...group }: ChoiceGroup): ChoiceGroup => group;

const chooseOptions = (groups: readonly ChoiceGroup[], choices: PlainObject): ChoiceGroup[] =>
  groups.map((group) => {
    const type = optionTypeOf(group);
    const choice = choices[keyOf(group)];
    if (type === InputType.TEXTAREA) return { ...group, value: asText(choice)?.trim() || undefined };
    return {
      ...withoutPreset(group),
      values: valuesOf(group).map((value) => mark(value, countOf(value, choice, type))),
    };
  });

/** A product that was chosen twice stands there twice, since each may have choices of its own. */
const chooseBundles = (groups: readonly ChoiceGroup[], choices: PlainObject): ChoiceGroup[] =>
  groups.map((group) => {
    const instances = instancesOf(choices[keyOf(group)]);
    const values = valuesOf(group).flatMap((value): ChoiceValue[] => {
      const own = instances.filter(({ option }) => isSameId(option, valueIdOf(value)));
      return own.length > 0 ? own.map((instance) => configure(value, instance)) : [mark(value, 0)];
    });
    return { ...withoutPreset(group), values };
  });

export function applyChoices(item: PlainObject, choices: PlainObject): ItemConfig {
  const { options, bundles } = configOf(item);
  const main = mainBundleOf(item);
  const [own] = main ? instancesOf(choices[keyOf(main)]) : [];
  const ofOptions = main ? (own?.config ?? {}) : choices;
  return { options: chooseOptions(options, ofOptions), bundles: chooseBundles(bundles, choices) };
}

export interface ConfiguredItem extends ItemConfig {
  readonly quantity: number;
}

/** One answer for each piece: equal ones together, in the order in which each was first made. */
export function groupChoices(item: PlainObject, pieces: readonly PlainObject[]): ConfiguredItem[] {
  const groups = new Map<string, ConfiguredItem>();
  for (const piece of pieces) {
    const config = applyChoices(item, piece);
    const key = JSON.stringify(config);
    groups.set(key, { ...config, quantity: (groups.get(key)?.quantity ?? 0) + 1 });
  }
  return [...groups.values()];
}

/** What the choices of a form add to the price of one piece. */
export const priceOfChoices = ({ options, bundles }: ItemConfig, choices: PlainObject): number =>
  choicesPrice(chooseOptions(options, choices)) + choicesPrice(chooseBundles(bundles, choices));
