/** The form in which a product's choices are made: one field for each group. */
import { listTexts } from '@/core/i18n/translate';
import { formatCurrencyDisplay } from '@/core/money/money';
import { getField, getText, type PlainObject } from '@/core/util/objects';
import type { FieldProps } from '@/forms/fields/fieldProps';
import { resolvePerOptionCap } from '@/forms/inputs/dynamicList/instances';
import type { DynamicOption } from '@/forms/inputs/kit/inputConfigs';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import type { ChoiceValue } from '../../bagRecord';
import { configOf, type ItemConfig, isSoldOut, keyOf, labelOf, valueIdOf, valuesOf } from './itemConfig';
import { buildLabelTip, buildQuantityCheck, lowStockOf, normalizeSelectionConstraints } from './selection';

type Given = 'labelTip' | 'required' | 'placeholder' | 'minLength' | 'maxLength' | 'inputConfigs' | 'validate';

/** The choice is kept under the `key`. */
export type ConfigField = Pick<FieldProps, Given> & {
  readonly key: string;
  readonly label: string;
  readonly type: InputType;
  /** The tip tells that not enough is in stock. */
  readonly labelTipVariant?: 'error';
  /** The product's own options beside its bundles. */
  readonly isMainOptionsBundle?: true;
};

const OPTION_TYPES: ReadonlyMap<unknown, InputType> = new Map<unknown, InputType>([
  ['checkboxList', InputType.CHECKBOX_LIST],
  ['carousel', InputType.CHECKBOX_LIST],
  ['switchList', InputType.SWITCH_LIST],
  ['quantityList', InputType.QUANTITY_LIST],
  ['slider', InputType.SLIDER],
  ['input', InputType.TEXTAREA],
]);
export const optionTypeOf = ({ type }: PlainObject): InputType => OPTION_TYPES.get(type) ?? InputType.RADIO_LIST;

const AS_CHIPS: ReadonlySet<unknown> = new Set(['tagList', 'carousel']);

/** What a choice adds to the price, or takes off it. */
function formatPriceTip(price: unknown, currencyCode: string | undefined): string | undefined {
  if (typeof price !== 'number' || price === 0 || !currencyCode) return undefined;
  return (price > 0 ? '+' : '') + formatCurrencyDisplay(price, currencyCode);
}

const imageOf = (value: PlainObject): string | undefined => getText(value, 'image') ?? getText(value, 'images.0');

interface Limits {
  readonly cap?: number;
  readonly lowStock?: number;
}

function toOption(value: ChoiceValue, currencyCode: string | undefined, { cap, lowStock }: Limits = {}): DynamicOption {
  const id = valueIdOf(value);
  const label = labelOf(value, id);
  const unavailable = isSoldOut(value);
  const source = configOf(value);
  const fields = convertItemConfigToFields(source, { currencyCode });
  return {
    name: label,
    label,
    value: id,
    price: getField(value, 'price', 'number') ?? 0,
    image: imageOf(value),
    unavailable,
    ...(cap !== undefined && { maxQuantity: cap }),
    ...(unavailable && { tag: 'i18n:bag.soldout', tagVariant: 'error' }),
    ...(!unavailable && {
      ...(lowStock && { tag: `i18n:bag.itemLeft?count=${lowStock}`, tagVariant: 'warning' }),
      tip: formatPriceTip(value.price, currencyCode),
    }),
    // Until something is chosen there, people see what can be.
    ...(fields.length > 0 && {
      nested: { fields, source },
      sublabel: listTexts(...fields.map((field) => field.label)),
    }),
  };
}

type Frame = Pick<ConfigField, 'key' | 'label' | 'type' | 'required' | 'labelTip' | 'isMainOptionsBundle'>;

/** For lists in which a thing can be chosen more than once. */
function countedField(group: PlainObject, frame: Frame, currencyCode: string | undefined): ConfigField {
  const values = valuesOf(group);
  const minimum = getField(group, 'min', 'number') ?? 0;
  const maximum = getField(group, 'max', 'number');
  const isDynamic = frame.type === InputType.DYNAMIC_LIST;
  const constraints = normalizeSelectionConstraints(group.unique === true, minimum, values, maximum);
  const { blocked, effectiveUnique, effectiveMaxPerOption } = constraints;
  const capOf = (value: ChoiceValue): number | undefined => {
    if (isSoldOut(value)) return undefined;
    if (effectiveUnique) return isDynamic ? undefined : 1;
    const stock = getField(value, 'inventory', 'number') ?? getField(value, 'maxQuantity', 'number');
    return resolvePerOptionCap(stock, effectiveMaxPerOption);
  };
  const options = values.map((value) =>
    toOption(value, currencyCode, {
      cap: capOf(value),
      lowStock: lowStockOf(value, effectiveUnique, effectiveMaxPerOption ?? maximum),
    }),
  );
  const common = {
    ...frame,
    labelTip: blocked
      ? 'i18n:bag.insufficientStock'
      : buildLabelTip(group, effectiveUnique ? 1 : effectiveMaxPerOption),
    ...(blocked && { labelTipVariant: 'error' as const }),
    ...(minimum > 0 && { minLength: minimum }),
    ...(maximum !== undefined && { maxLength: maximum }),
  };
  if (!isDynamic) return { ...common, inputConfigs: { quantityListConfig: { options } } };
  const dynamicListConfig = {
    options,
    direction: 'carousel',
    optionLayout: 'auto',
    fullWidthSingle: true,
    autoOpenFirst: frame.isMainOptionsBundle === true || values.length === 1,
    unique: effectiveUnique,
    ...(effectiveMaxPerOption !== undefined && { maxPerOption: effectiveMaxPerOption }),
  } as const;
  return { ...common, inputConfigs: { dynamicListConfig }, validate: buildQuantityCheck(options) };
}

/** For lists in which a thing is chosen or not. */
function choiceField(group: PlainObject, frame: Frame, currencyCode: string | undefined): ConfigField {
  const look = AS_CHIPS.has(group.type)
    ? ({ variant: 'chip', direction: 'carousel' } as const)
    : ({ indicatorPosition: 'right' } as const);
  const options = valuesOf(group).map((value) => toOption(value, currencyCode));
  const field = { ...frame, inputConfigs: { optionsConfig: { options, ...look } } };
  if (frame.type === InputType.RADIO_LIST) return field;
  const [minLength, maxLength] = ['min', 'max'].map((name) => getField(group, name, 'number'));
  return { ...field, minLength, maxLength };
}

function toField(group: PlainObject, type: InputType, currencyCode: string | undefined): ConfigField[] {
  const key = keyOf(group);
  if (!key) return [];
  const frame: Frame = {
    key,
    label: labelOf(group, key),
    type,
    required: group.required === true || (getField(group, 'min', 'number') ?? 0) > 0,
    labelTip: buildLabelTip(group),
    ...(group.isMainOptionsBundle === true && { isMainOptionsBundle: true }),
  };
  if (type === InputType.TEXTAREA) {
    const placeholder = getText(group, 'properties.placeholder');
    return [{ ...frame, placeholder, maxLength: getField(group, 'properties.maxLength', 'number') }];
  }
  if (type === InputType.SLIDER) {
    const options = valuesOf(group).map((value) => ({
      label: labelOf(value, valueIdOf(value)),
      value: valueIdOf(value),
    }));
    return [{ ...frame, inputConfigs: { sliderConfig: { options } } }];
  }
  const isCounted = type === InputType.QUANTITY_LIST || type === InputType.DYNAMIC_LIST;
  return [(isCounted ? countedField : choiceField)(group, frame, currencyCode)];
}

export function convertItemConfigToFields(
  { options, bundles }: ItemConfig,
  { currencyCode }: { readonly currencyCode?: string } = {},
): ConfigField[] {
  return [
    ...options.flatMap((group) => toField(group, optionTypeOf(group), currencyCode)),
    ...bundles.flatMap((group) => toField(group, InputType.DYNAMIC_LIST, currencyCode)),
  ];
}
