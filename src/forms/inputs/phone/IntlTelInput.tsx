/**
 * A phone number with its country. It takes and reports the digits with the dial code and without
 * "+" (6591234567), which is how numbers are stored and sent.
 */
import { memo, type Ref, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getHomeCountry } from '@/core/locale/locale';
import { isMobile } from '@/core/phone/mobileNumber';
import { type CountryData, getPhoneCountries } from '@/core/phone/phoneCountries';
import type { InputHandle, InputProps, StylePart } from '@/forms/inputs/kit/contract';
import type { PhoneConfig } from '@/forms/inputs/kit/inputConfigs';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import { validateInput } from '@/forms/validation/validateInput';
import { plainText } from '@/forms/values/formatValue';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CountrySelector } from './CountrySelector';
import { entryOfValue, exampleNumber, moveTo, readEntry, settle, typeAsIs, typeInto, valueOfEntry } from './phoneEntry';

export interface PhoneHandle extends InputHandle {
  /** The number as it stands now, "+6591234567"; empty without any digit. */
  getFormattedNumber(): string;
  getSelectedCountry(): CountryData | null;
  /** Whether it is a complete mobile number. */
  isValidNumber(): boolean;
}

interface IntlTelInputProps extends Omit<InputProps, 'ref' | 'onChange' | 'styles'> {
  readonly ref?: Ref<PhoneHandle>;
  readonly onChange?: (digits: string) => void;
  readonly styles?: {
    readonly container?: StylePart;
    readonly countrySelector?: StylePart;
    readonly countrySelectorText?: StylePart;
    readonly inputContainer?: StylePart;
    readonly inputText?: StylePart;
  };
}

const NO_CONFIG: PhoneConfig = {};
const digitsOf = (value: unknown) => plainText(value).replace(/\D/g, '');

function useCountries({ onlyCountries, excludeCountries, countryOrder }: PhoneConfig): readonly CountryData[] {
  const { currentLanguage } = useTranslation();
  return useMemo(() => {
    const upper = (codes?: readonly string[] | null) => (codes ?? []).map((code) => code.toUpperCase());
    const [only, excluded, order] = [upper(onlyCountries), upper(excludeCountries), upper(countryOrder)];
    const place = (iso2: string) => (order.includes(iso2) ? order.indexOf(iso2) : order.length);
    const { compare } = new Intl.Collator(currentLanguage);
    return getPhoneCountries(currentLanguage)
      .filter(({ iso2 }) => (only.length > 0 ? only.includes(iso2) : !excluded.includes(iso2)))
      .sort((a, b) => place(a.iso2) - place(b.iso2) || compare(a.name, b.name));
  }, [onlyCountries, excludeCountries, countryOrder, currentLanguage]);
}

const firstCountry = (wanted = ''): string =>
  /^[a-z]{2}$/i.test(wanted.trim()) ? wanted.trim().toUpperCase() : getHomeCountry();

export const IntlTelInput = memo(function IntlTelInput({ ref, styles: parts, onChange, ...props }: IntlTelInputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, placeholder, editable = true, readOnly = false, onFocus, onBlur, ...entryProps } = rest;
  const config = rules.inputConfigs?.phoneConfig ?? NO_CONFIG;
  const { formatAsYouType = true, nationalMode = true } = config;
  const { spacing } = useTheme();
  const countries = useCountries(config);
  const codes = useMemo(() => countries.map(({ iso2 }) => iso2), [countries]);
  const initial = firstCountry(config.initialCountry);
  const given = digitsOf(value);

  const [state, setState] = useState(() => ({ given, initial, entry: entryOfValue(given, initial, codes) }));
  let { entry } = state;
  if (given !== state.given || initial !== state.initial) {
    // An empty field follows the country that it would have begun with; a chosen one stays until then.
    if (initial !== state.initial && !valueOfEntry(entry)) entry = { ...entry, country: initial };
    if (given !== state.given && given !== valueOfEntry(entry)) entry = entryOfValue(given, entry.country, codes);
    setState({ given, initial, entry });
  }
  const show = (next: typeof entry) => setState((known) => ({ ...known, entry: next }));
  const report = (next: typeof entry) => {
    show(next);
    onChange?.(valueOfEntry(next));
  };

  const input = useRef<TextInput>(null);
  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
    isFocused: () => input.current?.isFocused() ?? false,
    clear: () => report({ ...entry, text: '' }),
    validate: () =>
      validateInput(
        { number: valueOfEntry(entry), countryCode: entry.country },
        { ...rules, type: rules.type ?? InputType.MOBILE },
      ),
    format: () => ({ formattedValue: entry.text, originalValue: valueOfEntry(entry) }),
    getValue: () => valueOfEntry(entry),
    getFormattedNumber: () => valueOfEntry(entry).replace(/^(?=\d)/, '+'),
    getSelectedCountry: () => countries.find(({ iso2 }) => iso2 === entry.country) ?? null,
    isValidNumber: () => isMobile(readEntry(entry)),
  }));

  return (
    <View style={[styles.row, parts?.container]}>
      <CountrySelector
        countries={countries}
        value={entry.country}
        onChange={(country) => report(moveTo(country, entry))}
        editable={editable}
        readOnly={readOnly}
        preferredCountries={config.preferredCountries}
        mode={config.countrySelectorMode}
        showDialCode={config.separateDialCode}
        showFlag={config.showFlag}
        showSelectIcon={config.showSelectIcon}
        style={[styles.selector, parts?.countrySelector, { marginRight: spacing.md }]}
        textStyle={[styles.selector, parts?.inputText, styles.dialCode, parts?.countrySelectorText]}
      />
      <AdaptiveTextInput
        keyboardType="phone-pad"
        autoComplete="tel"
        textContentType="telephoneNumber"
        {...entryProps}
        ref={input}
        value={entry.text}
        onChangeText={(text) => report((formatAsYouType ? typeInto : typeAsIs)(entry, text, codes))}
        onFocus={onFocus}
        onBlur={(event) => {
          if (formatAsYouType) show(settle(entry, codes));
          onBlur?.(event);
        }}
        placeholder={placeholder || exampleNumber(entry.country, nationalMode)}
        editable={editable}
        readOnly={readOnly}
        style={[styles.entry, parts?.inputContainer, parts?.inputText]}
      />
    </View>
  );
});
IntlTelInput.displayName = 'IntlTelInput';

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, flexShrink: 1 },
  selector: { flexGrow: 0, flexShrink: 0 },
  /** A text fills its height from the top, an entry from the middle. */
  dialCode: { minHeight: 0 },
  entry: { flexGrow: 1, flexShrink: 1, flexBasis: 0 },
});
