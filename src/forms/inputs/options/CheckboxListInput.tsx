/** Any number of options, ticked in a list or as chips. */
import type { InputProps } from '@/forms/inputs/kit/contract';
import { SelectMark } from '@/shared/ui/controls/SelectMark';
import { ChoiceList } from './ChoiceList';
import { useChoices } from './useChoices';

export function CheckboxListInput(props: InputProps) {
  const { indicatorPosition, indicatorType = 'checkbox', color = 'info' } = props.inputConfigs?.optionsConfig ?? {};
  return (
    <ChoiceList
      input={props}
      choices={useChoices(props)}
      role="checkbox"
      markPosition={indicatorPosition}
      renderMark={(isSelected, disabled) => (
        <SelectMark type={indicatorType} {...{ isSelected, disabled, color }} style={props.styles?.checkbox} />
      )}
    />
  );
}
CheckboxListInput.displayName = 'CheckboxListInput';
