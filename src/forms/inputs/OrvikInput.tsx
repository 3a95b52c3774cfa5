/**
 * The one way to place an input: it takes the component for the type, hands it the settings of
 * that type, ties it to the field around it and draws the frame, unless the input has its own.
 */
import { memo, type ReactNode, useCallback, useImperativeHandle, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  checkHasValue,
  getConfigForInputType,
  isNonTextInput,
  isPickerInput,
  isSelectionInput,
  isSelfContainedInput,
  isTextInput,
} from '@/forms/values/inputFacts';
import { mergeStyles } from '@/shared/ui/theme/styleParts';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { InputHandle, InputProps, InputStyles } from './kit/contract';
import { useFieldContext } from './kit/fieldContext';
import { InputLayout, LockMark } from './kit/InputLayout';
import { InputType } from './kit/inputTypes';
import { InputProperties } from './kit/typeDefaults';
import { useFieldConnection } from './kit/useFieldConnection';
import { getInputComponent } from './registry';

export const OrvikInput = memo(function OrvikInput({
  ref,
  type = InputType.TEXT,
  value,
  onChange,
  onFocus,
  onBlur,
  editable = true,
  readOnly = false,
  clearable = true,
  inputConfigs,
  prefix,
  suffix,
  suffixPosition,
  styles: givenStyles,
  testID,
  ...rest
}: InputProps) {
  const Input = getInputComponent(type);
  const field = useFieldContext();
  const input = useRef<InputHandle>(null);
  const { handle, handleFocusEvent, handleBlurEvent } = useFieldConnection(value, input);
  useImperativeHandle(ref, () => handle, [handle]);

  const handleFocus = useCallback(
    (event?: unknown) => {
      handleFocusEvent();
      onFocus?.(event);
    },
    [handleFocusEvent, onFocus],
  );
  const handleBlur = useCallback(
    (event?: unknown) => {
      handleBlurEvent();
      onBlur?.(event);
    },
    [handleBlurEvent, onBlur],
  );
  const handleClear = useCallback(() => {
    handle.clear();
    // Whoever empties a text means to write another one.
    if (isTextInput(type)) handle.focus();
  }, [handle, type]);

  const parts = useInputStyles(type, givenStyles);
  const config = useMemo(() => getConfigForInputType(type, inputConfigs), [type, inputConfigs]);
  const showClearButton =
    editable &&
    !readOnly &&
    clearable &&
    canClear(type, handle, field?.isFocused ?? handle.isFocused()) &&
    checkHasValue(value, type, inputConfigs);

  const inputProps: InputProps = {
    accessibilityLabel: field?.label,
    ...InputProperties[type],
    ...rest,
    ref: input,
    type,
    value,
    editable,
    readOnly,
    inputConfigs: config,
    styles: parts,
    onChange,
    onFocus: handleFocus,
    onBlur: handleBlur,
  };
  const frame = { prefix, suffix, suffixPosition, testID, showClearButton, onClear: handleClear };

  if (!isSelfContainedInput(type)) {
    return (
      <InputLayout
        {...frame}
        keepsClearButton={isAlwaysClearable(type)}
        editable={editable}
        readOnly={readOnly}
        styles={parts}
        inputTextStyle={parts.inputText}
      >
        <Input {...inputProps} />
      </InputLayout>
    );
  }
  const drawn = <Input {...inputProps} {...frame} clearable={clearable} />;
  return isSelectionInput(type) && readOnly && editable ? (
    <Locked styles={parts} testID={testID}>
      {drawn}
    </Locked>
  ) : (
    drawn
  );
});
OrvikInput.displayName = 'OrvikInput';

/** Others can be cleared only while they have the focus. */
const isAlwaysClearable = (type: InputType): boolean => isPickerInput(type) || type === InputType.SEARCH;

function canClear(type: InputType, handle: InputHandle, isFocused: boolean): boolean {
  if (isAlwaysClearable(type)) return handle.isClearable?.() !== false;
  return !isNonTextInput(type) && isFocused;
}

function useInputStyles(type: InputType, given?: InputStyles): InputStyles {
  const { colors, borderWidth, fontSize, fontFamily } = useTheme();
  return useMemo(() => {
    const isText = !isNonTextInput(type);
    const base = {
      layoutWrapper: { borderColor: colors.border.primary, borderWidth: isText ? borderWidth.xxs : 0 },
      inputText: { fontFamily, color: colors.text.primary, fontSize: isText ? fontSize.body2 : fontSize.body1 },
    };
    const merged = mergeStyles(base, given);
    return { ...merged, inputText: StyleSheet.flatten(merged.inputText) };
  }, [type, given, colors, borderWidth, fontSize, fontFamily]);
}

interface LockedProps {
  readonly styles: InputStyles;
  readonly testID?: string;
  readonly children: ReactNode;
}

/** A list has no row for the mark to stand in. */
function Locked({ styles: parts, testID, children }: LockedProps) {
  const { spacing } = useTheme();
  return (
    <View>
      {children}
      <View style={[styles.corner, { top: spacing.md }]}>
        <LockMark style={parts.lockMark} testID={testID && `${testID}-lock`} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ corner: { position: 'absolute', right: 0 } });
