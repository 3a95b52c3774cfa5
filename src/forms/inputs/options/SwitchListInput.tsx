/** Any number of options, each with a switch of its own. */
import type { InputProps } from '@/forms/inputs/kit/contract';
import { useFieldContext } from '@/forms/inputs/kit/fieldContext';
import { feel } from '@/forms/inputs/kit/touch';
import { SwitchMark } from '@/shared/ui/controls/SwitchMark';
import { OptionItem } from './OptionItem';
import { OptionsBox, optionParts } from './OptionsBox';
import { useChoices } from './useChoices';
import { keyOfOption } from './useOptions';

export function SwitchListInput(props: InputProps) {
  const { readOnly, styles: parts } = props;
  const { direction, color = 'info', indicatorPosition } = props.inputConfigs?.optionsConfig ?? {};
  const { options, isChosen, isDisabled, isLocked, toggle } = useChoices(props);
  const label = useFieldContext()?.label;

  return (
    <OptionsBox {...{ direction, label, styles: parts }} readOnly={readOnly}>
      {options.map((option, index) => {
        const selected = isChosen(option);
        const disabled = isDisabled(option);
        const press = () => {
          if (!isLocked) feel();
          toggle(option);
        };
        return (
          <OptionItem
            key={keyOfOption(option, index)}
            {...{ option, selected, disabled }}
            role="switch"
            unavailable={option.unavailable}
            onPress={press}
            color={selected ? color : undefined}
            indicator={<SwitchMark isOn={selected} disabled={disabled || option.unavailable} style={parts?.switch} />}
            indicatorPosition={indicatorPosition === 'left' ? 'left' : 'right'}
            inputTextStyle={parts?.inputText}
            styles={optionParts(parts)}
          />
        );
      })}
    </OptionsBox>
  );
}
SwitchListInput.displayName = 'SwitchListInput';
