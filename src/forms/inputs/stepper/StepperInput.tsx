/** A number, by steps or typed. */
import { useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, type TextInput } from 'react-native';
import { toNumber } from '@/core/util/numbers';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { validateInput } from '@/forms/validation/validateInput';
import { formatValue } from '@/forms/values/formatValue';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { StepperControls } from './StepperControls';
import { constrainValueToStep } from './steps';

export function StepperInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, onFocus, onBlur, editable = true, readOnly = false, styles: parts, ...entryProps } = rest;
  const { min = 0, max } = rules;
  const { stepSize = 1, textPosition = 'center', minusIcon, plusIcon } = rules.inputConfigs?.stepperConfig ?? {};
  const entry = useRef<TextInput>(null);
  /** As typed, while somebody types: the "2" of "25" must not turn into a least value of 10. */
  const [typed, setTyped] = useState<string | null>(null);
  const current = constrainValueToStep(toNumber(value) ?? 0, min, max, stepSize);
  const isLocked = !editable || readOnly;

  const report = (next: number) => {
    if (next !== current) onChange?.(next);
  };
  const step = (distance: number) => () => {
    const next = current + distance;
    if (isLocked || next < min || (max !== undefined && next > max)) return;
    setTyped(null);
    report(next);
  };
  useImperativeHandle(ref, () => ({
    focus: () => entry.current?.focus(),
    blur: () => entry.current?.blur(),
    isFocused: () => entry.current?.isFocused() ?? false,
    clear: () => {
      setTyped(null);
      if (current !== 0) onChange?.(0);
    },
    validate: () => validateInput(current, rules),
    format: () => ({ ...formatValue(current, 'stepper'), originalValue: current }),
    getValue: () => current,
  }));

  return (
    <StepperControls
      value={current}
      onDecrement={step(-stepSize)}
      onIncrement={step(stepSize)}
      decrementDisabled={!editable || current <= min}
      incrementDisabled={!editable || (max !== undefined && current >= max)}
      {...{ textPosition, minusIcon, plusIcon }}
      name={props.accessibilityLabel}
      renderValue={
        <AdaptiveTextInput
          keyboardType="decimal-pad"
          {...entryProps}
          ref={entry}
          value={typed ?? String(current)}
          editable={editable}
          readOnly={readOnly}
          onFocus={onFocus}
          onBlur={(event) => {
            setTyped(null);
            onBlur?.(event);
          }}
          onChangeText={(text) => {
            setTyped(text);
            const number = text.trim() ? toNumber(text.trim()) : undefined;
            if (number !== undefined) report(constrainValueToStep(number, min, max, stepSize));
          }}
          style={[
            styles.entry,
            { textAlign: textPosition === 'none' ? 'center' : textPosition },
            parts?.inputText,
            parts?.stepperValue,
          ]}
        />
      }
      style={parts?.stepper}
      decrementButtonStyle={parts?.stepperDecrementButton}
      incrementButtonStyle={parts?.stepperIncrementButton}
    />
  );
}
StepperInput.displayName = 'StepperInput';

const styles = StyleSheet.create({ entry: { minWidth: 48, maxWidth: 96, minHeight: 44 } });
