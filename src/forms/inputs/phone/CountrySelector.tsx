/** The country beside a phone number: its flag and dial code, and the list to choose another. */
import { memo, type Ref, useImperativeHandle, useMemo, useRef } from 'react';
import { getFlagEmoji, searchCountries } from '@/core/countries/countries';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getCountryByIso2 } from '@/core/phone/countryList';
import type { CountryData } from '@/core/phone/phoneCountries';
import type { InputHandle, StylePart } from '@/forms/inputs/kit/contract';
import type { InputConfigs, ListGrouping } from '@/forms/inputs/kit/inputConfigs';
import type { PickerContent } from '@/forms/inputs/pickers/usePickerSurface';
import { SelectField } from '@/forms/inputs/select/SelectField';

interface CountryHandle extends Pick<InputHandle, 'focus' | 'blur'> {
  getSelectedCountry(): CountryData | null;
}

interface CountrySelectorProps {
  readonly ref?: Ref<CountryHandle>;
  readonly countries: readonly CountryData[];
  /** A two-letter code. */
  readonly value: string;
  readonly onChange: (country: string) => void;
  readonly editable?: boolean;
  readonly readOnly?: boolean;
  /** They stand first in the list. */
  readonly preferredCountries?: readonly string[];
  readonly mode?: string;
  readonly wheel?: PickerContent;
  readonly showDialCode?: boolean;
  readonly showFlag?: boolean;
  readonly showSelectIcon?: boolean;
  readonly style?: StylePart;
  readonly textStyle?: StylePart;
  readonly onFocus?: () => void;
  readonly onBlur?: () => void;
}

const ITEM = { label: 'name', value: 'displayValue', emoji: 'flag' };

const preferredFirst = (codes: readonly string[]): ListGrouping => ({
  field: 'iso2',
  sections: [
    { key: 'preferred', values: codes.map((code) => code.toUpperCase()) },
    { key: 'other', rest: true },
  ],
});

export const CountrySelector = memo(function CountrySelector({
  ref,
  countries,
  value,
  onChange,
  preferredCountries,
  // Flags and dial codes stand in a list only, also of a few countries.
  mode = 'list',
  showDialCode = true,
  showFlag = true,
  showSelectIcon = true,
  style,
  textStyle,
  ...rest
}: CountrySelectorProps) {
  const { t, currentLanguage } = useTranslation();
  const select = useRef<InputHandle>(null);
  useImperativeHandle(ref, () => ({
    focus: () => select.current?.focus(),
    blur: () => select.current?.blur(),
    getSelectedCountry: () => getCountryByIso2(countries, value),
  }));
  const inputConfigs = useMemo<InputConfigs>(
    () => ({
      selectConfig: {
        data: countries.map(({ iso2, name, dialCode }) => ({
          iso2,
          name,
          flag: getFlagEmoji(iso2),
          displayValue: `+${dialCode}`,
        })),
        itemMapping: ITEM,
        valueMapping: { path: 'iso2' },
        mode,
        inputMapping: {
          formatter: ({ flag, displayValue }) =>
            [showFlag && flag, showDialCode && displayValue].filter(Boolean).join(' '),
        },
        grouping: preferredCountries?.length ? preferredFirst(preferredCountries) : null,
        searchFunction: (query) => searchCountries(query, currentLanguage),
        modalTitle: 'i18n:dialCode.select',
        emptyDataMessage: 'i18n:dialCode.noData',
        showSelectIcon,
      },
    }),
    [countries, preferredCountries, mode, showDialCode, showFlag, showSelectIcon, currentLanguage],
  );
  return (
    <SelectField
      {...rest}
      ref={select}
      value={value}
      inputConfigs={inputConfigs}
      accessibilityLabel={t('dialCode.select')}
      onChange={(country) => {
        if (typeof country === 'string') onChange(country);
      }}
      styles={{ inputContainer: style, inputText: textStyle }}
    />
  );
});
CountrySelector.displayName = 'CountrySelector';
