/** One line of text for what was chosen in lists whose entries are more than a value. */
import { listTexts } from '@/core/i18n/translate';
import { isObject } from '@/core/util/objects';
import { isSameValue } from '@/core/util/sameValue';
import type { ConfigField, InputConfigs, InputOption, QuantityOption } from '@/forms/inputs/kit/inputConfigs';
import type { TranslateLabel } from '@/forms/labels/useLabelTranslator';

export const plainLabel: TranslateLabel = (label) => (typeof label === 'string' ? label : '');

/** Only a sign that opens or closes something may be taken out of the brackets. */
const OPENS = /[(（\-:：/]$/;
const CLOSES = /^[)）]/;

function commonStart(texts: readonly string[]): string {
  const [first = '', ...others] = texts;
  let length = 0;
  while (length < first.length && others.every((text) => text[length] === first[length])) length += 1;
  return first.slice(0, length);
}

const reversed = (text: string): string => [...text.split('')].reverse().join('');

/** "Latte (Large)" and "Latte (Small)" become "Latte (Large, Small)". */
export function compactLabels(labels: readonly string[]): string {
  const [only] = labels;
  if (labels.length < 2) return only ?? '';
  const start = commonStart(labels);
  const prefix = OPENS.test(start) ? start : '';
  const rests = labels.map((label) => label.slice(prefix.length));
  const end = reversed(commonStart(rests.map(reversed)));
  const suffix = CLOSES.test(end) ? end : '';
  return prefix + listTexts(...rests.map((rest) => rest.slice(0, rest.length - suffix.length))) + suffix;
}

function optionsOf({ optionsConfig, quantityListConfig, dynamicListConfig }: InputConfigs): readonly QuantityOption[] {
  return optionsConfig?.options ?? quantityListConfig?.options ?? dynamicListConfig?.options ?? [];
}

/** The choices made in an item's own form, "Large / oat milk, cinnamon". */
export function getConfigSummary(
  config: unknown,
  fields: readonly ConfigField[] = [],
  translateLabel: TranslateLabel = plainLabel,
): string {
  if (!isObject(config)) return '';
  const labelOf = (key: string, value: unknown): string => {
    const options = optionsOf(fields.find((field) => field.key === key)?.inputConfigs ?? {});
    const option = options.find((candidate) => candidate.value === value);
    return translateLabel(option?.label) || translateLabel(option?.name) || String(value);
  };
  const textOf = ([key, value]: [string, unknown]): string => {
    if (value === null || value === undefined || value === '') return '';
    if (Array.isArray(value)) return compactLabels(value.map((entry) => labelOf(key, entry)));
    return typeof value === 'object' ? '' : labelOf(key, value);
  };
  return Object.entries(config).map(textOf).filter(Boolean).join(' / ');
}

export function labelOfOption(
  options: readonly InputOption[] | undefined,
  value: unknown,
  translateLabel: TranslateLabel,
): string {
  const option = options?.find((candidate) => isSameValue(candidate.value, value));
  if (option) return translateLabel(option.label);
  return typeof value === 'string' ? translateLabel(value) : typeof value === 'object' ? '' : String(value);
}

const entriesOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [value]);

/** "Latte x2, Mocha x1" */
export function getQuantitySummary(
  value: unknown,
  { quantityListConfig }: InputConfigs = {},
  translateLabel: TranslateLabel = plainLabel,
): string {
  const chosen = entriesOf(value)
    .filter(isObject)
    .filter(({ quantity }) => typeof quantity === 'number' && quantity > 0)
    .map(
      ({ option, quantity }) => `${labelOfOption(quantityListConfig?.options, option, translateLabel)} x${quantity}`,
    );
  return listTexts(...chosen);
}

/** "Latte (Large), Latte (Small)", with what they share told once. */
export function getInstancesSummary(
  value: unknown,
  { dynamicListConfig }: InputConfigs = {},
  translateLabel: TranslateLabel = plainLabel,
): string {
  const options = dynamicListConfig?.options;
  const labels = entriesOf(value)
    .filter(isObject)
    .map(({ option, config }) => {
      const fields = options?.find((candidate) => isSameValue(candidate.value, option))?.nested?.fields;
      const summary = getConfigSummary(config, fields, translateLabel);
      return labelOfOption(options, option, translateLabel) + (summary && ` (${summary})`);
    });
  return compactLabels(labels);
}
