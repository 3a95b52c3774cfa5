/**
 * The text of a value, by the kind of its input: what an input shows, what a field shows where
 * nothing is edited, and what stands in the head of a folded field.
 */
import { listTexts } from '@/core/i18n/translate';
import { formatCurrency } from '@/core/money/money';
import { formatPhone } from '@/core/phone/mobileNumber';
import { formatDateTimeDisplay, formatDateTimeValue, formatSlotValue } from '@/core/time/dateValues';
import { toNumber } from '@/core/util/numbers';
import { isObject } from '@/core/util/objects';
import type { FormatResult } from '@/forms/inputs/kit/formatResult';
import type { InputConfigs } from '@/forms/inputs/kit/inputConfigs';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { resolveSelectConfig } from '@/forms/inputs/select/dataSources';
import { labelField, valueField } from '@/forms/inputs/select/listItems';
import type { TranslateLabel } from '@/forms/labels/useLabelTranslator';
import { valueAtPath } from './inputFacts';
import { getInstancesSummary, getQuantitySummary, labelOfOption, plainLabel } from './listSummaries';

/** Nothing leaves the value as it is written anyway. */
type Formatter = (value: unknown, inputConfigs: InputConfigs) => FormatResult | null | undefined;

function formatMoney(value: unknown, { currencyConfig }: InputConfigs): FormatResult {
  if (!currencyConfig) {
    throw new Error('money formatter requires inputConfigs.currencyConfig (with explicit currency code)');
  }
  const amount = toNumber(value);
  if (amount === undefined) return { formattedValue: '' };
  const { formatted, input } = formatCurrency(amount, currencyConfig);
  return { formattedValue: formatted, originalValue: value, input };
}

function formatSlot(value: unknown, { slotConfig }: InputConfigs): FormatResult {
  if (!slotConfig) return formatSlotValue(value);
  const { view = 'dateTime', showTimeRange } = slotConfig;
  return formatSlotValue(value, { view: view === 'dateTime' ? 'datetime' : view, showTimeRange });
}

const formatNumber: Formatter = (value) => ({
  ...formatPhone(plainText(isObject(value) ? value.number : value)),
  originalValue: value,
});

const OWN_FORMATTERS: Readonly<Partial<Record<string, Formatter>>> = {
  money: formatMoney,
  date: (value, { dateTimeConfig }) => formatDateTimeValue(value, dateTimeConfig, 'date'),
  time: (value, { dateTimeConfig }) => formatDateTimeValue(value, dateTimeConfig, 'time'),
  datetime: (value, { dateTimeConfig }) => formatDateTimeValue(value, dateTimeConfig, 'datetime'),
  slot: formatSlot,
  mobile: formatNumber,
  tel: formatNumber,
};

/** They decide wherever a value of their type is put into words. */
const registered = new Map<string, Formatter>();

/** For the rest of the app's life; the last one of a type counts. */
export const registerFormatter = (type: string, formatter: Formatter): void => void registered.set(type, formatter);

export const getFormatter = (type: string): Formatter | undefined =>
  registered.get(type) ?? (Object.hasOwn(OWN_FORMATTERS, type) ? OWN_FORMATTERS[type] : undefined);

/** Empty for what has no text of its own. */
export const plainText = (value: unknown): string =>
  ['string', 'number', 'boolean'].includes(typeof value) ? String(value) : '';

/** Throws for money without a currency: an amount alone would mislead. */
export function formatValue(
  value: unknown,
  type: InputType = InputType.TEXT,
  inputConfigs: InputConfigs = {},
): FormatResult {
  return getFormatter(type)?.(value, inputConfigs) ?? { formattedValue: plainText(value), originalValue: value };
}

type FieldText = (value: unknown, inputConfigs: InputConfigs, translateLabel: TranslateLabel) => string;

const optionLabels: FieldText = (value, { optionsConfig }, translateLabel) => {
  const options = optionsConfig?.options;
  if (!options) return plainText(value);
  const labelOf = (entry: unknown): string => labelOfOption(options, entry, translateLabel);
  return Array.isArray(value) ? listTexts(...value.map(labelOf)) : labelOf(value);
};

const selectedLabel: FieldText = (value, { selectConfig }, translateLabel) => {
  const config = resolveSelectConfig(selectConfig);
  const item = config.data?.find((candidate) => candidate[valueField(config)] === value);
  return item ? translateLabel(item[labelField(config)]) : plainText(value);
};

const extendedText: FieldText = (value, { extendedConfig }) => {
  const { formatter, path } = extendedConfig?.inputMapping ?? {};
  if (!formatter) return plainText(path ? valueAtPath(value, path) : value);
  try {
    const text = formatter(value);
    return typeof text === 'string' ? text : (text?.formattedValue ?? '');
  } catch {
    return plainText(value);
  }
};

const dateText =
  (type: 'date' | 'time' | 'datetime'): FieldText =>
  (value, { dateTimeConfig }) =>
    formatDateTimeDisplay(value, type, { displayFormat: dateTimeConfig?.displayFormat });

/** A form that only shows its values must not fail for a currency that is missing. */
const moneyText: FieldText = (value, inputConfigs) =>
  inputConfigs.currencyConfig ? formatMoney(value, inputConfigs).formattedValue : plainText(value);

const yesOrNo: FieldText = (value, _, translateLabel) =>
  translateLabel(value === true ? 'i18n:buttons.yes' : 'i18n:buttons.no');

const FIELD_TEXTS: Readonly<Partial<Record<InputType, FieldText>>> = {
  switch: yesOrNo,
  checkbox: yesOrNo,
  agreement: yesOrNo,
  extended: extendedText,
  select: selectedLabel,
  radioList: optionLabels,
  checkboxList: optionLabels,
  switchList: optionLabels,
  quantityList: getQuantitySummary,
  dynamicList: getInstancesSummary,
  money: moneyText,
  date: dateText('date'),
  time: dateText('time'),
  datetime: dateText('datetime'),
  toggle: (value, { toggleConfig }, translateLabel) =>
    translateLabel(toggleConfig?.toggles?.find((toggle) => toggle.value === value)?.label),
  slider: (value, { sliderConfig }, translateLabel) => labelOfOption(sliderConfig?.options, value, translateLabel),
  cardNumber: (value) => plainText(isObject(value) ? value.number : value),
  barcode: (value) => plainText(isObject(value) ? value.value : value),
};

interface FieldTextOptions {
  readonly inputConfigs?: InputConfigs;
  readonly translateLabel?: TranslateLabel;
}

export function formatFieldValue(
  type: InputType,
  value: unknown,
  { inputConfigs = {}, translateLabel = plainLabel }: FieldTextOptions = {},
): string {
  if (value === null || value === undefined) return '';
  const write = !registered.has(type) && Object.hasOwn(FIELD_TEXTS, type) ? FIELD_TEXTS[type] : undefined;
  return write ? write(value, inputConfigs, translateLabel) : formatValue(value, type, inputConfigs).formattedValue;
}
