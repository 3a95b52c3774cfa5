/** Takes any text, and stands in for every kind of input that has none of its own. */
import { memo, useImperativeHandle, useRef } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { listTexts } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { validateInput } from '@/forms/validation/validateInput';
import { plainText } from '@/forms/values/formatValue';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { OrvikText } from '@/shared/ui/primitives/OrvikText';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import type { InputProps } from './contract';
import { rulesOf } from './inputRules';

export const OrvikTextInput = memo(function OrvikTextInput({ ref, mergeLimit = false, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, styles: parts, placeholder, ...entryProps } = rest;
  const { maxLength = 0, minLength } = rules;
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const entry = useRef<TextInput>(null);
  const text = plainText(value);

  useImperativeHandle(ref, () => ({
    focus: () => entry.current?.focus(),
    blur: () => entry.current?.blur(),
    isFocused: () => entry.current?.isFocused() ?? false,
    clear: () => {
      entry.current?.clear();
      onChange?.('');
    },
    validate: () => validateInput(value ?? '', rules),
    format: () => ({ formattedValue: text, originalValue: value ?? undefined }),
    getValue: () => value ?? null,
  }));

  const isCounted = mergeLimit && maxLength > 0;
  const limits = isCounted
    ? [t('form.character.max', { count: maxLength }), minLength && t('form.character.min', { count: minLength })]
    : [];
  const own = StyleSheet.flatten([parts?.inputContainer, parts?.inputText]);
  const ownPadding = Number(own?.paddingBottom ?? own?.padding) || 0;
  const typed = (
    <AdaptiveTextInput
      {...entryProps}
      ref={entry}
      value={text}
      onChangeText={onChange}
      maxLength={rules.maxLength}
      placeholder={listTexts(placeholder, ...limits)}
      style={[styles.entry, own, isCounted && { paddingBottom: ownPadding + spacing.xxl }]}
    />
  );
  if (!isCounted) return typed;
  return (
    <View style={styles.entry}>
      {typed}
      <OrvikText size="caption2" color="tertiary" style={styles.counter}>
        {`${text.length} / ${maxLength}`}
      </OrvikText>
    </View>
  );
});
OrvikTextInput.displayName = 'OrvikTextInput';

const styles = StyleSheet.create({
  entry: { flexGrow: 1, flexShrink: 1 },
  counter: { position: 'absolute', left: 0, bottom: 0, textAlign: 'left' },
});
