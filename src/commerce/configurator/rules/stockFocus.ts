/** Leads people to what they have chosen and the shop has too little of: it has to be chosen again. */
import { getField, type PlainObject } from '@/core/util/objects';
import { type Instance, instancesOf } from '@/forms/inputs/dynamicList/instances';
import type { DynamicListConfig, DynamicOption } from '@/forms/inputs/kit/inputConfigs';
import { type ConfigField, convertItemConfigToFields } from './fields';
import { convertItemConfigToInitialValues } from './initialValues';
import { type ItemConfig, isSameId, valueIdOf, valuesOf } from './itemConfig';
import { requireChoice } from './selection';

export interface ProductForm {
  readonly fields: readonly ConfigField[];
  readonly initialValues: PlainObject;
  /** The field to begin with, where they are shown one by one. */
  readonly initialStep: number;
}

type Ids = readonly (string | number)[];

const includesId = (ids: Ids, value: unknown): boolean => ids.some((id) => isSameId(id, value));

function stockOf({ options, bundles }: ItemConfig, option: DynamicOption): number | undefined {
  const values = [...options, ...bundles].flatMap(valuesOf);
  const value = values.find((known) => isSameId(valueIdOf(known), option.value));
  return value && getField(value, 'inventory', 'number');
}

interface Shortage {
  /** Some are left, but fewer than may be chosen. */
  readonly limited: readonly DynamicOption[];
  readonly needsAttention: boolean;
}

function findShortage(
  list: DynamicListConfig | undefined,
  { maxLength }: ConfigField,
  config: ItemConfig,
  ids: Ids,
): Shortage {
  const named = (list?.options ?? []).filter(({ value }) => includesId(ids, value));
  const cap = list?.maxPerOption ?? maxLength ?? 0;
  const limited = named.filter((option) => {
    const stock = stockOf(config, option) ?? 0;
    return !option.unavailable && list?.unique !== true && cap > 1 && stock > 0 && stock < cap;
  });
  return { limited, needsAttention: limited.length > 0 || named.some(({ unavailable }) => unavailable) };
}

function applyStockFocus(form: Omit<ProductForm, 'initialStep'>, config: ItemConfig, ids: Ids): ProductForm {
  const initialValues = { ...form.initialValues };
  const steps: number[] = [];
  const fields = form.fields.map((field, at): ConfigField => {
    const list = field.inputConfigs?.dynamicListConfig;
    const { limited, needsAttention } = findShortage(list, field, config, ids);
    if (needsAttention) steps.push(at);
    if (!list || limited.length === 0) return field;
    const isLimited = ({ option }: Instance) => limited.some(({ value }) => isSameId(value, option));
    const chosen = instancesOf(initialValues[field.key]);
    if (!chosen.some(isLimited)) return field;
    initialValues[field.key] = chosen.filter((instance) => !isLimited(instance));
    // Those with choices of their own are offered again as they were.
    const withChoices = limited.filter(({ nested }) => nested?.fields?.length);
    const waiting = chosen.filter(({ option }) => withChoices.some(({ value }) => isSameId(value, option)));
    if (waiting.length === 0) return field;
    const dynamicListConfig = { ...list, recoveryInstances: waiting };
    return { ...field, inputConfigs: { dynamicListConfig }, validate: requireChoice(field.validate) };
  });
  return { fields, initialValues, initialStep: steps[0] ?? 0 };
}

interface FormSources {
  readonly itemConfig: ItemConfig;
  /** Made of the configuration unless given. */
  readonly fields?: readonly ConfigField[];
  /** All that is chosen. Unless given, the configuration says it. */
  readonly initialValues?: PlainObject;
  /** Ids of values that the person should look at again. */
  readonly stockFocusIds?: Ids;
  readonly currencyCode?: string;
}

export function prepareProductForm({
  itemConfig,
  stockFocusIds = [],
  currencyCode,
  ...given
}: FormSources): ProductForm {
  const fields = given.fields ?? convertItemConfigToFields(itemConfig, { currencyCode });
  const initialValues = given.initialValues ?? convertItemConfigToInitialValues(itemConfig);
  return stockFocusIds.length > 0
    ? applyStockFocus({ fields, initialValues }, itemConfig, stockFocusIds)
    : { fields, initialValues, initialStep: 0 };
}
