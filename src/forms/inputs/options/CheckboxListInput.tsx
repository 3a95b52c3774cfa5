/** Any number of options, ticked in a list or as chips. */

import type { InputProps } from '@/forms/inputs/kit/contract';
import { useFieldContext } from '@/forms/inputs/kit/fieldContext';
import { feel } from '@/forms/inputs/kit/touch';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { OptionChip } from './OptionChip';
import { OptionItem } from './OptionItem';
import { OptionsBox, optionParts } from './OptionsBox';
import { useChoices } from './useChoices';
import { keyOfOption } from './useOptions';

export function CheckboxListInput(props: InputProps) {
  const { readOnly, styles: parts } = props;
  const { variant, direction, color = 'info', ...config } = props.inputConfigs?.optionsConfig ?? {};
  const { indicatorPosition = 'left', indicatorType = 'checkbox' } = config;
  const { options, isChosen, isDisabled, isLocked, toggle } = useChoices(props);
  const label = useFieldContext()?.label;

  return (
    <OptionsBox {...{ direction, label, styles: parts }} readOnly={readOnly}>
      {options.map((option, index) => {
        const selected = isChosen(option);
        const disabled = isDisabled(option);
        const common = { option, selected, disabled };
        if (variant === 'chip') {
          return (
            <OptionChip
              key={keyOfOption(option, index)}
              {...common}
              color={color}
              styles={parts}
              onPress={() => toggle(option)}
            />
          );
        }
        const press = () => {
          if (!isLocked) feel();
          toggle(option);
        };
        return (
          <OptionItem
            key={keyOfOption(option, index)}
            {...common}
            role="checkbox"
            unavailable={option.unavailable}
            onPress={press}
            color={selected ? color : undefined}
            indicator={
              <SelectMark
                type={indicatorType}
                isSelected={selected}
                disabled={disabled || option.unavailable}
                color={color}
                style={parts?.checkbox}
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
CheckboxListInput.displayName = 'CheckboxListInput';
