/**
 * A value that is chosen elsewhere: on a screen that the field opens, or by the scanner. Either the
 * whole field opens it, or the sign before or after a text that can be typed, too.
 */
import { memo, useImperativeHandle, useRef } from 'react';
import { Pressable, StyleSheet, type TextInput } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import type { Addon, InputProps } from '@/forms/inputs/kit/contract';
import { InputAddon } from '@/forms/inputs/kit/InputAddon';
import { InputLayout } from '@/forms/inputs/kit/InputLayout';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { validateInput } from '@/forms/validation/validateInput';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { entryStyle } from './entryStyle';
import { displayOf, valueOfResult, valueOfText } from './extendedValue';
import { useValueSource } from './useValueSource';

const log = logger('ExtendedInput');
const HIT_SLOP = { top: 10, bottom: 10, left: 10, right: 10 };

export const ExtendedInput = memo(function ExtendedInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, styles: parts, testID, ...frame } = rest;
  const { prefix, suffix, suffixPosition, showClearButton, onClear, clearable: _clearable, ...typed } = frame;
  const config = rules.inputConfigs?.extendedConfig;
  if (!config) throw new Error('ExtendedInput requires extendedConfig in inputConfigs');
  const { source, interactionMode = 'input' } = config;
  const { t } = useTranslation();
  const input = useRef<TextInput>(null);
  const isLocked = !editable || readOnly;
  const isWhole = interactionMode === 'input';
  const display = displayOf(value, config);

  useImperativeHandle(ref, () => ({
    focus: () => {
      if (!isWhole) input.current?.focus();
    },
    blur: () => input.current?.blur(),
    isFocused: () => input.current?.isFocused() ?? false,
    clear: () => onChange?.(null),
    validate: () => validateInput(value, rules),
    format: () => display,
    getValue: () => value ?? null,
  }));

  const take = (result: unknown) => {
    try {
      onChange?.(valueOfResult(result, value, config));
    } catch (cause) {
      log.warn('A result could not be taken over', { name: rules.name }, cause);
    }
  };
  const openSource = useValueSource({ config, name: rules.name, value, onResult: take });
  const open = () => (isLocked ? undefined : openSource());

  /** The sign that opens the source is a button; one that may not be pressed says nothing. */
  const opener = (side: 'prefix' | 'suffix', addon?: Addon): Addon | undefined => {
    if (interactionMode !== side || addon === undefined) return addon;
    if (readOnly) return undefined;
    return (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t(source?.type === 'scanner' ? 'form.scan' : 'form.select')}
        disabled={!editable}
        hitSlop={HIT_SLOP}
        onPress={open}
        testID={testID && `${testID}-${side}`}
      >
        <InputAddon addon={addon} inputTextStyle={parts?.inputText} />
      </Pressable>
    );
  };

  const drawn = (
    <InputLayout
      prefix={opener('prefix', prefix)}
      suffix={opener('suffix', suffix)}
      suffixPosition={suffixPosition}
      showClearButton={showClearButton}
      onClear={onClear}
      editable={editable}
      readOnly={readOnly}
      styles={parts}
      inputTextStyle={parts?.inputText}
      testID={testID}
    >
      {isWhole ? (
        <OrvikText
          numberOfLines={typed.multiline ? undefined : 1}
          color={display.formattedValue ? undefined : 'tertiary'}
          style={[styles.entry, entryStyle(parts)]}
        >
          {/* As high as with a text. */}
          {display.formattedValue || typed.placeholder || '\u200b'}
        </OrvikText>
      ) : (
        <AdaptiveTextInput
          {...typed}
          ref={input}
          value={display.formattedValue}
          onChangeText={(text) => onChange?.(valueOfText(text, value, config))}
          editable={!isLocked}
          style={[styles.entry, entryStyle(parts)]}
        />
      )}
    </InputLayout>
  );
  if (!isWhole) return drawn;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={listTexts(rest.accessibilityLabel, display.formattedValue)}
      disabled={isLocked}
      onPress={open}
      style={({ pressed }) => [styles.whole, pressed && styles.pressed]}
    >
      {drawn}
    </Pressable>
  );
});
ExtendedInput.displayName = 'ExtendedInput';

const styles = StyleSheet.create({
  entry: { flexGrow: 1, flexShrink: 1 },
  // Beside its label a long value is cut where the field ends.
  whole: { flexShrink: 1 },
  pressed: { opacity: 0.7 },
});
