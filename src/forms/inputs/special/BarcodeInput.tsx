/** A code, typed or scanned. */
import { memo, useImperativeHandle, useRef } from 'react';
import type { TextInput } from 'react-native';
import { emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getText, isObject } from '@/core/util/objects';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { validateInput } from '@/forms/validation/validateInput';
import { FramedEntry } from './FramedEntry';
import { ScanButton, scanCode } from './scanning';

export const BarcodeInput = memo(function BarcodeInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const {
    value,
    onChange,
    editable = true,
    readOnly = false,
    styles: parts,
    testID,
    clearable = true,
    ...entry
  } = rest;
  const {
    prefix,
    suffix: _suffix,
    suffixPosition: _position,
    showClearButton: _shown,
    onClear: _clear,
    ...typed
  } = entry;
  const text = getText(value, 'value') ?? '';
  const input = useRef<TextInput>(null);
  const isLocked = !editable || readOnly;
  const clear = () => onChange?.(null);

  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
    isFocused: () => input.current?.isFocused() ?? false,
    clear,
    validate: () => validateInput(value ?? null, rules),
    format: () => ({ formattedValue: text, originalValue: value ?? undefined }),
    getValue: () => value ?? null,
  }));

  const scan = async () => {
    const code = await scanCode({ barcodeTypes: rules.inputConfigs?.barcodeInputConfig?.barcodeTypes });
    if (!code) return;
    emitSystemEvent(Events.UI_PLAY_SOUND, { sound: 'scan', reason: 'barcode_input_scan' });
    onChange?.({ value: code.value, barcodeType: code.type });
  };
  return (
    <FramedEntry
      autoCapitalize="none"
      {...typed}
      ref={input}
      value={text}
      onChangeText={(next) => onChange?.({ ...(isObject(value) ? value : {}), value: next })}
      frame={{
        prefix,
        editable,
        readOnly,
        testID,
        styles: parts,
        suffix: readOnly ? undefined : (
          <ScanButton onPress={scan} disabled={!editable} testID={testID && `${testID}-scan`} />
        ),
        showClearButton: text !== '' && !isLocked && clearable,
        onClear: clear,
      }}
    />
  );
});
BarcodeInput.displayName = 'BarcodeInput';
