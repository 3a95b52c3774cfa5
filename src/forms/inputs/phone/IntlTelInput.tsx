/**
 * A phone number with its country. It takes and reports the digits with the dial code and without
 * "+" (6591234567), which is how numbers are stored and sent.
 */
import {
  memo,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getHomeCountry } from '@/core/locale/locale';
import type { PhoneFormat } from '@/core/phone/mobileNumber';
import type { CountryData } from '@/core/phone/phoneCountries';
import type { InputHandle, InputProps, StylePart } from '@/forms/inputs/kit/contract';
import type { PhoneConfig } from '@/forms/inputs/kit/inputConfigs';
import { rulesOf } from '@/forms/inputs/kit/inputRules';
import { InputType } from '@/forms/inputs/kit/inputTypes';
import type { PickerContent } from '@/forms/inputs/pickers/usePickerSurface';
import { validateInput } from '@/forms/validation/validateInput';
import { plainText } from '@/forms/values/formatValue';
import { AdaptiveTextInput } from '@/shared/ui/primitives/AdaptiveTextInput';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { CountrySelector } from './CountrySelector';
import { OPTION_NAMES, type PhoneEngineOptions, PhoneInputEngine } from './phoneInputEngine';

export interface PhoneHandle extends InputHandle {
  getEngine(): PhoneInputEngine;
  /** The number as it stands now, "+6591234567" if nothing else is asked for; empty without any digit. */
  getFormattedNumber(format?: PhoneFormat): string;
  getSelectedCountry(): CountryData | null;
  /** Whether it is a complete number of the types that the field takes, which are mobile ones by itself. */
  isValidNumber(): boolean;
  /** Whether it is as long as numbers are there. */
  isPossibleNumber(): boolean;
}

export interface PhoneExtras {
  readonly loadUtils: PhoneEngineOptions['loadUtils'];
  /** For fields whose countries are chosen by a wheel. */
  readonly wheel: PickerContent;
}

interface IntlTelInputProps extends Omit<InputProps, 'ref' | 'onChange' | 'styles'> {
  readonly ref?: Ref<PhoneHandle>;
  readonly onChange?: (digits: string) => void;
  /** What few phone fields ask for, and the first screen's does without. */
  readonly extras?: PhoneExtras;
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

const firstCountry = (wanted = ''): string =>
  /^[a-z]{2}$/i.test(wanted.trim()) ? wanted.trim().toUpperCase() : getHomeCountry();

/** The field's engine, which follows what the field is given. */
function useEngine(config: PhoneConfig, given: string, loadUtils?: PhoneEngineOptions['loadUtils']): PhoneInputEngine {
  const { currentLanguage: language } = useTranslation();
  const initialCountry = firstCountry(config.initialCountry);
  const [engine] = useState(
    () => new PhoneInputEngine({ ...config, initialCountry, initialValue: given, language, loadUtils }),
  );
  useEffect(() => {
    void engine.initialize();
    return () => engine.destroy();
  }, [engine]);
  useLayoutEffect(() => {
    const said: Partial<PhoneEngineOptions> = { ...config, language };
    // What is no longer said doesn't hold any more either.
    engine.updateOptions(Object.fromEntries(OPTION_NAMES.map((name) => [name, said[name]])));
  }, [engine, config, language]);
  // An empty field follows the country that it would have begun with; a chosen one stays until then.
  useLayoutEffect(() => {
    if (!engine.getFullNumber()) engine.setCountry(initialCountry);
  }, [engine, initialCountry]);
  useLayoutEffect(() => {
    if (given !== engine.getFullNumber()) engine.setNumber(given);
  }, [engine, given]);
  return engine;
}

export const IntlTelInput = memo(function IntlTelInput({
  ref,
  styles: parts,
  onChange,
  extras,
  ...props
}: IntlTelInputProps) {
  const { rules, rest } = rulesOf(props);
  const { value, placeholder, editable = true, readOnly = false, onFocus, onBlur, ...entryProps } = rest;
  const config = rules.inputConfigs?.phoneConfig ?? NO_CONFIG;
  const { spacing, isNarrow } = useTheme();
  const engine = useEngine(config, digitsOf(value), extras?.loadUtils);
  const shown = useSyncExternalStore(engine.subscribe, engine.getState);
  const report = () => onChange?.(engine.getFullNumber());

  const input = useRef<TextInput>(null);
  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    blur: () => input.current?.blur(),
    isFocused: () => input.current?.isFocused() ?? false,
    clear: () => {
      engine.setInputValue('');
      report();
    },
    validate: () =>
      validateInput(
        { number: engine.getFullNumber(), countryCode: shown.country },
        { ...rules, type: rules.type ?? InputType.MOBILE },
      ),
    format: () => ({ formattedValue: shown.text, originalValue: engine.getFullNumber() }),
    getValue: () => engine.getFullNumber(),
    getEngine: () => engine,
    getFormattedNumber: (format) => engine.getNumber(format),
    getSelectedCountry: () => engine.getSelectedCountryData(),
    isValidNumber: () => engine.isValidNumber(),
    isPossibleNumber: () => engine.isPossibleNumber(),
  }));

  return (
    <View style={[styles.row, isNarrow && styles.wrapped, parts?.container]}>
      <CountrySelector
        countries={shown.countries}
        value={shown.country}
        onChange={(country) => {
          engine.setCountry(country);
          report();
        }}
        onFocus={onFocus}
        onBlur={onBlur}
        editable={editable}
        readOnly={readOnly}
        preferredCountries={config.preferredCountries}
        mode={config.countrySelectorMode}
        wheel={extras?.wheel}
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
        value={shown.text}
        onChangeText={(text) => {
          engine.type(text);
          report();
        }}
        onFocus={onFocus}
        onBlur={(event) => {
          engine.settle();
          onBlur?.(event);
        }}
        placeholder={placeholder || shown.placeholder}
        editable={editable}
        readOnly={readOnly}
        style={[styles.entry, isNarrow && styles.readable, parts?.inputContainer, parts?.inputText]}
      />
    </View>
  );
});
IntlTelInput.displayName = 'IntlTelInput';

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, flexShrink: 1 },
  wrapped: { flexWrap: 'wrap' },
  /** A whole number has its room, below its country if there is none beside it. */
  readable: { minWidth: 120 },
  selector: { flexGrow: 0, flexShrink: 0 },
  /** A text fills its height from the top, an entry from the middle. */
  dialCode: { minHeight: 0 },
  entry: { flexGrow: 1, flexShrink: 1, flexBasis: 0 },
});
