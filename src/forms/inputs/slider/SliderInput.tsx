/** One of a few options in their order, such as sizes, on a slider with their names below. */
import { useImperativeHandle } from 'react';
import { StyleSheet, View } from 'react-native';
import { feel } from '@/core/events/feel';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { NO_FOCUS } from '@/forms/inputs/kit/touch';
import { keyOfOption } from '@/forms/inputs/options/useOptions';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateInput } from '@/forms/validation/validateInput';
import { formatFieldValue } from '@/forms/values/formatValue';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { SteppedSlider } from './SteppedSlider';

export function SliderInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, styles: parts } = rest;
  const { options = [], ...tints } = rules.inputConfigs?.sliderConfig ?? {};
  const { colors, spacing } = useTheme();
  const translateLabel = useLabelTranslator();
  const isLocked = !editable || readOnly;
  const chosen = options.findIndex((option) => option.value === value);

  useImperativeHandle(ref, () => ({
    ...NO_FOCUS,
    clear: () => {
      if (!isLocked) onChange?.(options[0]?.value ?? null);
    },
    validate: () => validateInput(value, rules),
    format: () => ({
      formattedValue: formatFieldValue('slider', value, { ...rules, translateLabel }),
      originalValue: value,
    }),
    getValue: () => value ?? null,
  }));

  if (options.length === 0) return null;
  const labels = options.map((option) => translateLabel(option.label));
  const choose = (step: number) => {
    if (step === chosen) return;
    feel();
    onChange?.(options[step]?.value);
  };
  // The first and the last name are centred under their steps, too.
  const inset = `${50 / options.length}%` as const;
  const main = colors.semantic.info.main;
  return (
    <View style={[styles.box, { paddingBottom: spacing.sm }, !editable && styles.disabled, parts?.slider]}>
      <View style={{ marginHorizontal: inset }}>
        <SteppedSlider
          steps={labels}
          step={Math.max(chosen, 0)}
          onRest={choose}
          disabled={isLocked}
          name={props.accessibilityLabel}
          colors={{
            thumb: tints.thumbTintColor ?? main,
            before: tints.minimumTrackTintColor ?? main,
            after: tints.maximumTrackTintColor ?? colors.border.primary,
          }}
        />
      </View>
      <View aria-hidden style={styles.labels}>
        {options.map((option, index) => (
          <OrvikText
            key={keyOfOption(option, index)}
            size="caption1"
            color={index === chosen ? 'info' : 'secondary'}
            style={[styles.label, parts?.optionLabel, index === chosen && parts?.optionLabelSelected]}
          >
            {labels[index]}
          </OrvikText>
        ))}
      </View>
    </View>
  );
}
SliderInput.displayName = 'SliderInput';

const styles = StyleSheet.create({
  box: { flexGrow: 1, flexShrink: 1, minHeight: 65 },
  disabled: { opacity: 0.5 },
  labels: { flexDirection: 'row' },
  label: { flex: 1, textAlign: 'center' },
});
