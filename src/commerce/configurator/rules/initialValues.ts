/** What is chosen already, as the form takes it. */
import { getField, getText, listOf, objectsIn, type PlainObject } from '@/core/util/objects';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import type { ChoiceValue } from '../../bagRecord';
import { optionTypeOf } from './fields';
import { configOf, type ItemConfig, isSameId, isSoldOut, keyOf, labelOf, valueIdOf, valuesOf } from './itemConfig';

const orNothing = <Entry>(list: readonly Entry[]): readonly Entry[] | undefined => (list.length > 0 ? list : undefined);

/** Values may be chosen several times, each time in another way, and then stand there several times. */
const allOf = (group: PlainObject): ChoiceValue[] => objectsIn(group.values);

function countedChoices(group: PlainObject): ChoiceValue[] {
  const selected = allOf(group).filter((value) => value.selected === true);
  const names = listOf(group.value);
  const preset = names.map((name) =>
    valuesOf(group).find((value) => isSameId(labelOf(value), name) || isSameId(valueIdOf(value), name)),
  );
  const chosen = selected.length > 0 ? selected : preset.filter((value) => value !== undefined);
  return chosen.filter((value) => !isSoldOut(value));
}

/** An empty one says that nothing is chosen there: without it another piece's choices would count. */
function nestedChoice(value: ChoiceValue): { config?: PlainObject } {
  const { options, bundles } = configOf(value);
  if (options.length === 0 && bundles.length === 0) return {};
  return { config: convertItemConfigToInitialValues({ options, bundles }) };
}

function instancesOf(key: string, values: readonly ChoiceValue[]): readonly PlainObject[] {
  const pieces = values.flatMap((value) => {
    const count = Math.max(1, getField(value, 'quantity', 'number') ?? 1);
    return Array.from({ length: count }, () => value);
  });
  return pieces.map((value, at) => ({
    id: `init_${key}_${at + 1}`,
    option: valueIdOf(value),
    ...nestedChoice(value),
  }));
}

function choiceOf(group: PlainObject, type: InputType): unknown {
  const chosen = valuesOf(group)
    .filter((value) => value.selected === true)
    .map(valueIdOf);
  switch (type) {
    case InputType.TEXTAREA:
      return getText(group, 'value');
    case InputType.SLIDER:
    case InputType.RADIO_LIST:
      return chosen[0] ?? group.value ?? undefined;
    case InputType.QUANTITY_LIST:
      return orNothing(
        countedChoices(group).map((value) => ({
          option: valueIdOf(value),
          quantity: getField(value, 'quantity', 'number') ?? 1,
          ...nestedChoice(value),
        })),
      );
    case InputType.DYNAMIC_LIST:
      return orNothing(instancesOf(keyOf(group), countedChoices(group)));
    default:
      return orNothing(chosen) ?? orNothing(listOf(group.value));
  }
}

/** By the keys of the groups. What nobody has chosen yet has no value. */
export function convertItemConfigToInitialValues({ options, bundles }: ItemConfig): PlainObject {
  const choices = [
    ...options.map((group) => [keyOf(group), choiceOf(group, optionTypeOf(group))] as const),
    ...bundles.map((group) => [keyOf(group), choiceOf(group, InputType.DYNAMIC_LIST)] as const),
  ];
  return Object.fromEntries(choices.filter(([key, choice]) => key && choice !== undefined));
}
