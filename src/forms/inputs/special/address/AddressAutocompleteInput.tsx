/**
 * An address that is looked up while it is typed. Its value is a text; the parts of a chosen
 * address go into other fields of the form.
 */

import { memo, useEffect, useImperativeHandle, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { resolveAddress } from '@/core/addresses/addresses';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getPartyServices } from '@/core/services';
import { useFormScope } from '@/forms/form/formScope';
import type { InputProps } from '@/forms/inputs/kit/contract';
import { InputLayout } from '@/forms/inputs/kit/InputLayout';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { validateInput } from '@/forms/validation/validateInput';
import { plainText } from '@/forms/values/formatValue';
import type { AddressSuggestion, PlaceDetails } from '@/location/geocoding/types';
import { speak } from '@/platform/spoken';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { AnnouncedText } from '@/shared/ui/primitives/Announced';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { entryStyle } from '../entryStyle';
import { AddressSuggestions, countOf } from './AddressSuggestions';
import { emptyMappedFields, fillMappedFields } from './fieldMappings';
import { useAddressAutocomplete } from './useAddressAutocomplete';
import { useLingeringFocus } from './useLingeringFocus';

export const AddressAutocompleteInput = memo(function AddressAutocompleteInput({ ref, ...props }: InputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, onChange, onFocus, onBlur, editable = true, readOnly = false, styles: parts, ...entry } = rest;
  const { prefix, suffix, suffixPosition, showClearButton, onClear, clearable: _clearable, testID, ...typed } = entry;
  const config = rules.inputConfigs?.addressConfig;
  const { displayFormat = 'streetCity', fieldMappings, onAddressSelected } = config ?? {};
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const form = useFormScope()?.form;
  const input = useRef<TextInput>(null);
  // Whoever gives no value lets the field keep its text; a form's field has one, even if that is still undefined.
  const [own, setOwn] = useState('');
  const text = 'value' in props ? plainText(value) : own;
  const [selected, setSelected] = useState<PlaceDetails | null>(null);
  const [height, setHeight] = useState(0);
  /** The fields of the last choice, or of the form's own values, are still filled. */
  const areFieldsFilled = useRef(true);
  const lastText = useRef(text);

  const { isHeld, isLeaving, end, ...focusEvents } = useLingeringFocus({ onFocus, onBlur });
  const lookup = useAddressAutocomplete(getPartyServices().locationService, text, config, isHeld);
  const { suggestions, isLoading, error, markBaseline } = lookup;
  const isListed = isHeld && suggestions.length > 0 && !selected;
  const listed = isListed ? countOf(suggestions) : 0;
  useEffect(() => {
    if (listed > 0) speak(t('address.suggestions', { count: listed }));
  }, [listed, t]);
  useEffect(() => {
    if (isLeaving && !isListed) end();
  }, [isLeaving, isListed, end]);

  useEffect(() => {
    if (text !== lastText.current) markBaseline(text);
    lastText.current = text;
  }, [text, markBaseline]);

  const write = (next: string): void => {
    lastText.current = next;
    setOwn(next);
    onChange?.(next);
  };
  const type = (next: string): void => {
    lookup.dropChoice();
    setSelected(null);
    write(next);
    if (form && areFieldsFilled.current) emptyMappedFields(form, fieldMappings);
    areFieldsFilled.current = false;
  };
  /** Leaves the other fields as they are. */
  const clear = (): void => {
    lookup.dropChoice();
    setSelected(null);
    markBaseline('');
    lookup.clearSuggestions();
    write('');
  };
  const choose = async (suggestion: AddressSuggestion): Promise<void> => {
    const details = await lookup.selectSuggestion(suggestion);
    if (!details) return;
    const texts = resolveAddress(details);
    const shown = texts[displayFormat] || details.formatted || '';
    setSelected(details);
    areFieldsFilled.current = true;
    markBaseline(shown);
    lookup.clearSuggestions();
    write(shown);
    input.current?.blur();
    const address = { ...details, formatted: details.formatted || texts.international, short: texts.short };
    if (form) fillMappedFields(form, fieldMappings, address);
    onAddressSelected?.(address);
  };

  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
    isFocused: () => isHeld,
    clear,
    validate: () => validateInput(selected?.formatted || text, rules),
    format: () => ({
      formattedValue: (selected && (resolveAddress(selected)[displayFormat] || selected.formatted)) || text,
      originalValue: selected ?? text,
    }),
    getValue: () => selected,
  }));

  const footer = (
    <>
      {isListed ? <AddressSuggestions suggestions={suggestions} onSelect={choose} styles={parts} /> : null}
      {error && !isLoading ? (
        <AnnouncedText size="caption1" color="error" style={{ marginVertical: spacing.xs }}>
          {t(error)}
        </AnnouncedText>
      ) : null}
    </>
  );
  return (
    <InputLayout
      {...{ prefix, suffix, suffixPosition, showClearButton, onClear, editable, readOnly, testID, footer }}
      styles={parts}
      inputTextStyle={parts?.inputText}
    >
      <AdaptiveTextInput
        autoCapitalize="none"
        autoCorrect={false}
        multiline
        {...typed}
        ref={input}
        value={text}
        onChangeText={type}
        {...focusEvents}
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        editable={editable}
        readOnly={readOnly}
        style={[entryStyle(parts), isLoading && { minHeight: height }]}
      />
    </InputLayout>
  );
});
AddressAutocompleteInput.displayName = 'AddressAutocompleteInput';
