/** What lists with several choices have in common: the chosen values, their limit, and the handle. */
import { useImperativeHandle } from 'react';
import { isSameValue } from '@/core/util/sameValue';
import type { InputProps } from '@/forms/inputs/kit/contract';
import type { InputOption } from '@/forms/inputs/kit/inputConfigs';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { NO_FOCUS } from '@/forms/inputs/kit/touch';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateInput } from '@/forms/validation/validateInput';
import { formatFieldValue } from '@/forms/values/formatValue';
import { useOptions } from './useOptions';

/** A single value counts as a list of one. */
function valuesOf(value: unknown): readonly unknown[] {
  if (Array.isArray(value)) return value;
  return value === null || value === undefined ? [] : [value];
}

export function useChoices({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false } = rest;
  const translateLabel = useLabelTranslator();
  const options = useOptions(rules.inputConfigs?.optionsConfig?.options);
  const chosen = valuesOf(value);
  const isLocked = !editable || readOnly;
  const isFull = rules.maxLength !== undefined && chosen.length >= rules.maxLength;

  useImperativeHandle(ref, () => ({
    ...NO_FOCUS,
    clear: () => {
      if (!isLocked) onChange?.([]);
    },
    validate: () => validateInput(chosen, rules),
    format: () => ({
      formattedValue: formatFieldValue(rules.type ?? 'checkboxList', chosen, { ...rules, translateLabel }),
      originalValue: chosen,
    }),
    getValue: () => chosen,
  }));

  const isChosen = ({ value: own }: InputOption): boolean => chosen.some((entry) => isSameValue(entry, own));
  /** What is chosen can be dropped also when the list is full. */
  const isDisabled = (option: InputOption): boolean =>
    !editable || Boolean(option.disabled) || (isFull && !isChosen(option));
  const toggle = (option: InputOption): void => {
    if (isLocked || isDisabled(option)) return;
    onChange?.(
      isChosen(option) ? chosen.filter((entry) => !isSameValue(entry, option.value)) : [...chosen, option.value],
    );
  };
  return { options, isChosen, isDisabled, isLocked, toggle };
}
