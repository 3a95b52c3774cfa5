/** Yes or no, by a switch with its label. */
import { useImperativeHandle } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { NO_FOCUS } from '@/forms/inputs/kit/touch';
import { withoutColor } from '@/forms/inputs/options/OptionItem';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateInput } from '@/forms/validation/validateInput';
import { formatValue } from '@/forms/values/formatValue';
import { SwitchMark } from '@/shared/ui/controls/SwitchMark';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export function SwitchInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, styles: parts } = rest;
  const { labelPosition = 'left', labelClickable = true, ...config } = rules.inputConfigs?.switchConfig ?? {};
  const { spacing } = useTheme();
  const label = useLabelTranslator()(config.label);
  const isOn = Boolean(value);
  const isLocked = !editable || readOnly;
  const toggle = () => {
    if (!isLocked) onChange?.(!isOn);
  };

  useImperativeHandle(ref, () => ({
    ...NO_FOCUS,
    clear: () => {
      if (!isLocked) onChange?.(false);
    },
    validate: () => validateInput(isOn, rules),
    format: () => ({ ...formatValue(value, 'switch'), originalValue: value ?? undefined }),
    getValue: () => isOn,
  }));

  const text = label ? (
    // The switch says the same.
    <OrvikText
      aria-hidden
      color={!editable ? 'disabled' : isOn ? 'primary' : 'tertiary'}
      onPress={labelClickable && !isLocked ? toggle : undefined}
      style={[styles.label, withoutColor(parts?.inputText), parts?.label]}
    >
      {label}
    </OrvikText>
  ) : null;
  return (
    <View
      style={[
        styles.row,
        { gap: spacing.sm },
        labelPosition === 'left' && label ? styles.apart : null,
        parts?.inputContainer,
      ]}
    >
      {labelPosition === 'right' ? null : text}
      <Pressable
        role="switch"
        aria-label={label || props.accessibilityLabel}
        aria-checked={isOn}
        disabled={isLocked}
        hitSlop={spacing.sm}
        onPress={toggle}
      >
        <SwitchMark isOn={isOn} disabled={!editable} style={parts?.switch} />
      </Pressable>
      {labelPosition === 'right' ? text : null}
    </View>
  );
}
SwitchInput.displayName = 'SwitchInput';

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, flexShrink: 1 },
  apart: { justifyContent: 'space-between' },
  label: { flexShrink: 1 },
});
