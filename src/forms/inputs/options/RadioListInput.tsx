/** One of several options: in a list, as chips, or as the segments of one control. */
import { useImperativeHandle } from 'react';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { useFieldContext } from '@/forms/inputs/kit/fieldContext';
import type { InputOption } from '@/forms/inputs/kit/inputConfigs';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { feel, NO_FOCUS } from '@/forms/inputs/kit/touch';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateInput } from '@/forms/validation/validateInput';
import { formatFieldValue } from '@/forms/values/formatValue';
import { isSameValue } from '@/forms/values/formValues';
import { OrvikSegmentedControl } from '@/shared/ui/controls/OrvikSegmentedControl';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { OptionChip } from './OptionChip';
import { OptionItem } from './OptionItem';
import { OptionsBox, optionParts } from './OptionsBox';
import { keyOfOption, useOptions } from './useOptions';

export function RadioListInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, styles: parts } = rest;
  const { variant, direction, color = 'info', ...config } = rules.inputConfigs?.optionsConfig ?? {};
  const { indicatorPosition = 'left', indicatorType = 'radio' } = config;
  const translateLabel = useLabelTranslator();
  const options = useOptions(config.options);
  const label = useFieldContext()?.label;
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
  return (
    <OptionsBox {...{ direction, readOnly, label, styles: parts }} role="radiogroup">
      {options.map((option, index) => {
        const selected = isSameValue(option.value, value);
        const disabled = !editable || Boolean(option.disabled);
        const common = { option, selected, disabled, role: 'radio' } as const;
        if (variant === 'chip') {
          return (
            <OptionChip
              key={keyOfOption(option, index)}
              {...common}
              color={color}
              styles={parts}
              onPress={() => choose(option)}
            />
          );
        }
        const press = () => {
          if (!isLocked) feel();
          choose(option);
        };
        return (
          <OptionItem
            key={keyOfOption(option, index)}
            {...common}
            unavailable={option.unavailable}
            onPress={press}
            color={selected ? color : undefined}
            indicator={
              <SelectMark
                type={indicatorType}
                isSelected={selected}
                disabled={disabled || option.unavailable}
                color={color}
                style={parts?.radioMark}
              />
            }
            indicatorPosition={indicatorPosition}
            inputTextStyle={parts?.inputText}
            styles={optionParts(parts)}
          />
        );
      })}
    </OptionsBox>
  );
}
RadioListInput.displayName = 'RadioListInput';
