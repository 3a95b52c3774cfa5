/** Any number of options, each with a switch of its own. */
import type { InputProps } from '@/forms/inputs/kit/contract';
import { SwitchMark } from '@/shared/ui/controls/SwitchMark';
import { ChoiceList } from './ChoiceList';
import { useChoices } from './useChoices';

export function SwitchListInput(props: InputProps) {
  const { indicatorPosition } = props.inputConfigs?.optionsConfig ?? {};
  return (
    <ChoiceList
      input={props}
      choices={useChoices(props)}
      role="switch"
      markPosition={indicatorPosition === 'left' ? 'left' : 'right'}
      renderMark={(isOn, disabled) => <SwitchMark {...{ isOn, disabled }} style={props.styles?.switch} />}
    />
  );
}
SwitchListInput.displayName = 'SwitchListInput';
