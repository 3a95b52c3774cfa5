/** One of several options: in a list, as chips, or as the segments of one control. */
import { useImperativeHandle } from 'react';
import { isSameValue } from '@/core/util/sameValue';
import type { InputProps } from '@/forms/inputs/kit/contract';
import type { InputOption } from '@/forms/inputs/kit/inputConfigs';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { NO_FOCUS } from '@/forms/inputs/kit/touch';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateInput } from '@/forms/validation/validateInput';
import { formatFieldValue } from '@/forms/values/formatValue';
import { OrvikSegmentedControl } from '@/shared/ui/controls/OrvikSegmentedControl';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { ChoiceList } from './ChoiceList';
import { useOptions } from './useOptions';

export function RadioListInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, styles: parts } = rest;
  const {
    variant,
    color = 'info',
    indicatorPosition,
    indicatorType = 'radio',
    ...config
  } = rules.inputConfigs?.optionsConfig ?? {};
  const translateLabel = useLabelTranslator();
  const options = useOptions(config.options);
  const isLocked = !editable || readOnly;

  useImperativeHandle(ref, () => ({
    ...NO_FOCUS,
    clear: () => {
      if (!isLocked) onChange?.(null);
    },
    validate: () => validateInput(value, rules),
    format: () => ({
      formattedValue: formatFieldValue('radioList', value, { ...rules, translateLabel }),
      originalValue: value,
    }),
    getValue: () => value,
  }));

  const choose = (option?: InputOption) => {
    if (option && !isLocked) onChange?.(option.value);
  };

  if (variant === 'segment') {
    return (
      <OrvikSegmentedControl
        options={options.map((option) => ({ id: String(option.value), label: option.label, icon: option.icon }))}
        value={String(value)}
        // The control knows texts; the form keeps the option's own value.
        onChange={(id) => choose(options.find((option) => String(option.value) === id))}
        disabled={!editable}
        color={color}
        style={parts?.optionsContainer}
        segmentStyle={[parts?.optionContainer, parts?.optionLabel]}
      />
    );
  }
  const choices = {
    options,
    isLocked,
    isChosen: (option: InputOption) => isSameValue(option.value, value),
    isDisabled: (option: InputOption) => !editable || Boolean(option.disabled),
    toggle: choose,
  };
  return (
    <ChoiceList
      {...{ input: props, choices }}
      role="radio"
      markPosition={indicatorPosition}
      renderMark={(isSelected, disabled) => (
        <SelectMark type={indicatorType} {...{ isSelected, disabled, color }} style={parts?.radioMark} />
      )}
    />
  );
}
RadioListInput.displayName = 'RadioListInput';
