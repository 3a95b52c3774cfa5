/** A few values in turn: each press takes the next one. */
import { useImperativeHandle } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { InputLayout } from '@/forms/inputs/kit/InputLayout';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { NO_FOCUS } from '@/forms/inputs/kit/touch';
import { withoutColor } from '@/forms/inputs/options/OptionItem';
import { useLabelTranslator } from '@/forms/labels/useLabelTranslator';
import { validateInput } from '@/forms/validation/validateInput';
import { formatFieldValue } from '@/forms/values/formatValue';
import { IconButton } from '@/shared/ui/buttons/IconButton';
import { OrvikIcon } from '@/shared/ui/primitives/OrvikIcon';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';

export function ToggleInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, styles: parts = {}, testID } = rest;
  const { toggles = [], toggleButton, labelClickable = false, ...config } = rules.inputConfigs?.toggleConfig ?? {};
  const { spacing } = useTheme();
  const translateLabel = useLabelTranslator();
  const isLocked = !editable || readOnly;
  const hasContent = toggles.some((toggle) => translateLabel(toggle.label) || toggle.icon);

  const at = toggles.findIndex((toggle) => toggle.value === value);
  const step = () => {
    if (!isLocked && toggles.length > 0) onChange?.(toggles[(at + 1) % toggles.length]?.value);
  };
  useImperativeHandle(ref, () => ({
    ...NO_FOCUS,
    clear: () => {
      if (!isLocked) onChange?.(toggles[0]?.value);
    },
    validate: () => validateInput(value, rules),
    format: () => ({
      formattedValue: formatFieldValue('toggle', value, { ...rules, translateLabel }),
      originalValue: value,
    }),
    getValue: () => value,
  }));

  const { label, icon } = toggles[at] ?? {};
  const text = translateLabel(label);
  const name = listTexts(props.accessibilityLabel ?? translateLabel(config.label), text);
  const glyph = icon ? <OrvikIcon {...icon} accessible={false} aria-hidden /> : null;
  const chosen = (
    <>
      {icon?.position === 'right' ? null : glyph}
      {text ? (
        <OrvikText
          color={isLocked ? 'disabled' : (icon?.color ?? 'primary')}
          style={[withoutColor(parts.inputText), parts.optionLabel]}
        >
          {text}
        </OrvikText>
      ) : null}
      {icon?.position === 'right' ? glyph : null}
    </>
  );
  const row = [styles.row, { gap: spacing.xs }, parts.inputContainer];
  const isPressable = (labelClickable || !toggleButton) && !(readOnly && editable);
  return (
    <InputLayout
      {...{ editable, readOnly, testID }}
      prefix={translateLabel(config.label) || undefined}
      suffix={
        toggleButton && !(readOnly && editable) ? (
          <IconButton
            accessibilityLabel={name}
            color={editable && hasContent ? 'info' : 'tertiary'}
            {...toggleButton}
            variant={toggleButton.variant ?? 'clear'}
            size={toggleButton.size ?? 'sm'}
            disabled={!editable || !hasContent}
            onPress={step}
            testID={testID && `${testID}-toggle-button`}
          />
        ) : undefined
      }
      styles={parts}
      inputTextStyle={parts.inputText}
    >
      {isPressable ? (
        <Pressable
          role="button"
          aria-label={name}
          disabled={isLocked}
          onPress={step}
          style={row}
          testID={testID && `${testID}-toggle-area`}
        >
          {chosen}
        </Pressable>
      ) : (
        <View style={row}>{chosen}</View>
      )}
    </InputLayout>
  );
}
ToggleInput.displayName = 'ToggleInput';

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, minHeight: 44 } });
