/** An amount in a currency; its value is the number, or null for none. */
import { memo, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { getCurrencyInputProps } from '@/core/money/money';
import { toNumber } from '@/core/util/numbers';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { validateInput } from '@/forms/validation/validateInput';
import { formatValue } from '@/forms/values/formatValue';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { editedText, readAmount, shownText } from './amountEntry';
import { entryStyle } from './entryStyle';

export const MoneyInput = memo(function MoneyInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, onFocus, onBlur, editable = true, readOnly = false, styles: parts, ...entry } = rest;
  const currencyConfig = rules.inputConfigs?.currencyConfig;
  if (!currencyConfig) throw new Error('MoneyInput requires inputConfigs.currencyConfig (with explicit currency code)');
  const { prefix, suffix, precision } = useMemo(() => getCurrencyInputProps(currencyConfig), [currencyConfig]);
  const amount = toNumber(value) ?? null;
  const input = useRef<TextInput>(null);
  /** What is being typed, "12." for example; null while nobody types. */
  const [draft, setDraft] = useState<string | null>(null);

  const isDraftCurrent = draft !== null && readAmount(draft, precision, draft).amount === amount;
  const text = isDraftCurrent ? draft : amount === null ? '' : shownText(amount, precision);

  const type = (typed: string) => {
    const next = readAmount(typed, precision, text);
    setDraft(next.text);
    onChange?.(next.amount);
  };
  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
    isFocused: () => input.current?.isFocused() ?? false,
    clear: () => type(''),
    validate: () => validateInput(amount, { ...rules, type: undefined }),
    format: () => formatValue(amount, 'money', rules.inputConfigs),
    getValue: () => amount,
  }));

  const symbol = (affix: string) =>
    affix.trim() && (text || draft !== null) ? (
      <OrvikText aria-hidden style={parts?.inputText}>
        {affix}
      </OrvikText>
    ) : null;
  return (
    <View style={[styles.row, parts?.inputContainer]}>
      {symbol(prefix)}
      <AdaptiveTextInput
        keyboardType={precision > 0 ? 'decimal-pad' : 'number-pad'}
        {...entry}
        ref={input}
        value={text}
        onChangeText={type}
        onFocus={(event) => {
          setDraft(amount === null ? '' : editedText(amount, precision));
          onFocus?.(event);
        }}
        onBlur={(event) => {
          setDraft(null);
          onBlur?.(event);
        }}
        editable={editable}
        readOnly={readOnly}
        style={entryStyle({ inputText: parts?.inputText })}
      />
      {symbol(suffix)}
    </View>
  );
});
MoneyInput.displayName = 'MoneyInput';

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, flexShrink: 1 } });
