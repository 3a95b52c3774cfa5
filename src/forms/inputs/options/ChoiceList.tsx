/** Draws the options of a list that people choose from: each as a chip, or with a mark that says whether it is chosen. */
import type { ReactNode } from 'react';
import { feel } from '@/core/events/feel';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { useFieldContext } from '@/forms/inputs/kit/fieldContext';
import type { IndicatorPosition, InputOption } from '@/forms/inputs/kit/inputConfigs';
import { OptionChip } from './OptionChip';
import { OptionItem } from './OptionItem';
import { OptionsBox, optionParts } from './OptionsBox';
import { keyOfOption, type Prepared } from './useOptions';

/** What may be chosen, and what is. */
interface Choices {
  readonly options: readonly Prepared<InputOption>[];
  readonly isLocked: boolean;
  readonly isChosen: (option: InputOption) => boolean;
  readonly isDisabled: (option: InputOption) => boolean;
  readonly toggle: (option: InputOption) => void;
}

interface ChoiceListProps {
  readonly input: InputProps;
  readonly choices: Choices;
  readonly role: 'checkbox' | 'radio' | 'switch';
  readonly renderMark: (isChosen: boolean, isBlocked: boolean) => ReactNode;
  readonly markPosition?: IndicatorPosition;
}

export function ChoiceList({ input, choices, role, renderMark, markPosition = 'left' }: ChoiceListProps) {
  const { readOnly, styles: parts } = input;
  const { variant, direction, color = 'info' } = input.inputConfigs?.optionsConfig ?? {};
  const { options, isLocked, isChosen, isDisabled, toggle } = choices;
  const field = useFieldContext();
  const label = input.accessibilityLabel ?? field?.label;

  const drawOption = (option: Prepared<InputOption>, index: number) => {
    const key = keyOfOption(option, index);
    const [selected, disabled] = [isChosen(option), isDisabled(option)];
    if (variant === 'chip' && role !== 'switch') {
      return (
        <OptionChip
          key={key}
          {...{ option, selected, disabled, role, color }}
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
        key={key}
        {...{ option, selected, disabled, role }}
        unavailable={option.unavailable}
        onPress={press}
        color={selected ? color : undefined}
        indicator={renderMark(selected, disabled || Boolean(option.unavailable))}
        indicatorPosition={markPosition}
        inputTextStyle={parts?.inputText}
        styles={optionParts(parts)}
      />
    );
  };
  return (
    <OptionsBox {...{ direction, readOnly, label, styles: parts }} role={role === 'radio' ? 'radiogroup' : 'group'}>
      {options.map(drawOption)}
    </OptionsBox>
  );
}
