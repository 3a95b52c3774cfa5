/**
 * A value that is chosen elsewhere: on a screen that the field opens, or by the scanner. Either the
 * whole field opens it, or the sign before or after a text that can be typed, too.
 */
import { memo, useImperativeHandle, useRef } from 'react';
import { Keyboard, Pressable, StyleSheet, type TextInput, View } from 'react-native';
import { EventSource, emitSystemEvent } from '@/core/events/bus';
import { Events, NavigationSource } from '@/core/events/catalogue';
import { useTranslation } from '@/core/i18n/useTranslation';
import { logger } from '@/core/log/logger';
import { getCodeScanner } from '@/forms/codeScanner';
import type { Addon, InputProps } from '@/forms/inputs/kit/contract';
import { InputAddon } from '@/forms/inputs/kit/InputAddon';
import { InputLayout } from '@/forms/inputs/kit/InputLayout';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { feel } from '@/forms/inputs/kit/touch';
import { useFormArrayContext } from '@/forms/layout/formArrayContext';
import { validateInput } from '@/forms/validation/validateInput';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { entryStyle } from './entryStyle';
import { displayOf, valueOfResult, valueOfText } from './extendedValue';

const log = logger('ExtendedInput');
const HIT_SLOP = { top: 10, bottom: 10, left: 10, right: 10 };
const nothing = () => undefined;
const textsOf = (list: unknown) =>
  Array.isArray(list) ? list.filter((entry): entry is string => typeof entry === 'string') : undefined;

export const ExtendedInput = memo(function ExtendedInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, editable = true, readOnly = false, styles: parts, testID, ...frame } = rest;
  const { prefix, suffix, suffixPosition, showClearButton, onClear, clearable: _clearable, ...typed } = frame;
  const config = rules.inputConfigs?.extendedConfig;
  if (!config) throw new Error('ExtendedInput requires extendedConfig in inputConfigs');
  const { source, interactionMode = 'input' } = config;
  const { t } = useTranslation();
  const list = useFormArrayContext();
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
  const open = async () => {
    if (isLocked || !source) return;
    Keyboard.dismiss();
    feel('impactMedium');
    const { beforeNavigate, getParams, params, ...target } = source.config ?? {};
    if (beforeNavigate && !(await beforeNavigate())) return;
    if (source.type === 'scanner') {
      const code = await getCodeScanner().scan({
        barcodeTypes: textsOf(target.barcodeTypes),
        preferredTypes: textsOf(target.preferredTypes),
      });
      if (code) take(config.valueMapping ? code : code.value);
      return;
    }
    const row = /\.(\d+)(?=\.|$)/.exec(rules.name ?? '')?.[1];
    const outbound = config.valueMapping?.outbound;
    const request = {
      ...target,
      flowType: NavigationSource.FORM,
      params: {
        ...params,
        ...getParams?.(value),
        value: outbound ? outbound(value) : value,
        onSuccess: take,
        ...(list && row ? { onDelete: () => list.remove(Number(row)) } : {}),
        onCancel: nothing,
        onClose: nothing,
        onError: nothing,
      },
    };
    emitSystemEvent(Events.NAVIGATION_REQUESTED, request, EventSource.USER, 'ExtendedInput');
  };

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
      <View pointerEvents={isWhole ? 'none' : 'auto'} aria-hidden={isWhole} style={styles.entry}>
        <AdaptiveTextInput
          {...typed}
          ref={input}
          value={display.formattedValue}
          onChangeText={(text) => onChange?.(valueOfText(text, value, config))}
          editable={!isWhole && !isLocked}
          focusable={!isWhole}
          tabIndex={isWhole ? -1 : undefined}
          style={entryStyle(parts)}
        />
      </View>
    </InputLayout>
  );
  if (!isWhole) return drawn;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[rest.accessibilityLabel, display.formattedValue].filter(Boolean).join(', ')}
      disabled={isLocked}
      onPress={open}
      style={({ pressed }) => pressed && styles.pressed}
    >
      {drawn}
    </Pressable>
  );
});
ExtendedInput.displayName = 'ExtendedInput';

const styles = StyleSheet.create({
  entry: { flexDirection: 'row', flexGrow: 1, flexShrink: 1 },
  pressed: { opacity: 0.7 },
});
