/**
 * The form of a store place and of a personal address. A chosen suggestion also fills values that have
 * no field, such as the position; they are among the values that the form hands out.
 */
import { type Ref, useCallback, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { useWatch } from 'react-hook-form';
import { StyleSheet, type ViewProps } from 'react-native';
import { getPreferredAddressLanguage } from '@/core/addresses/addresses';
import { getCountrySelectData, getPreferredCountries } from '@/core/countries/countries';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getHomeCountry } from '@/core/locale/locale';
import { getText, type PlainObject } from '@/core/util/objects';
import type { OpeningHours } from '@/data/records/places/place';
import { Form, type FormProps } from '@/forms/Form';
import type { FormMode } from '@/forms/fields/fieldProps';
import { OrvikField } from '@/forms/fields/OrvikField';
import type { FormHandle } from '@/forms/form/BaseForm';
import { useFormScope } from '@/forms/form/formScope';
import type { AddressConfig, SelectConfig } from '@/forms/inputs/kit/inputConfigs';
import { FormRow } from '@/forms/layout/FormRow';
import { FormSection } from '@/forms/layout/FormSection';
import type { PlaceFormData } from '@/location/addresses/savedAddresses';
import type { GeocodedAddress } from '@/location/geocoding/types';
import type { Coordinates } from '@/location/types';
import { useWindowSize } from '@/platform/windowSize';
import { getFontScale } from '@/shared/ui/theme/fontScale';
import { guessAddressType } from './edit/addressType';

export interface PlaceFormValues extends PlaceFormData {
  /** Of a store place. */
  addressName?: string | null;
  /** With the country code, without a plus. */
  phone?: string | null;
  /** No field shows them: a new place takes those that it was opened with. */
  openingHours?: OpeningHours | null;
}

export interface PlaceFormHandle {
  setValue<Name extends keyof PlaceFormValues>(name: Name, value: PlaceFormValues[Name]): void;
  getValues(): PlaceFormValues;
  /** Shows what is missing and goes to the first field with a mistake. */
  triggerValidation(): Promise<boolean>;
  isDirty(): boolean;
}

interface PlaceEditFormProps extends Pick<FormProps, 'styles'>, Pick<ViewProps, 'style'> {
  readonly ref?: Ref<PlaceFormHandle>;
  /** Read once: whoever loads other values mounts another form. */
  readonly defaultValues?: PlaceFormValues | null;
  /** Also told of the values that the form begins with. */
  readonly onValuesChange?: (values: PlaceFormValues) => void;
  readonly onAddressSelected?: (address: GeocodedAddress) => void;
  readonly isEditMode?: boolean;
  readonly placeType?: 'place' | 'address';
  /** What the place is, as it stands in a sentence. */
  readonly placeCategory?: string;
  readonly showTypeSelector?: boolean;
  /** Codes; everywhere without any. */
  readonly allowedCountries?: readonly string[];
  readonly requiresPostCode?: boolean;
  /** Places near it are suggested first. */
  readonly addressOrigin?: Coordinates | null;
  readonly mode?: FormMode;
}

/** What is missing is said once a field is left, and no longer as soon as it is there. */
const CHECKS = { mode: 'onTouched' } as const;

/** The only one that is allowed; else a new address is at home, where it may be. */
function firstCountry({ country, address }: PlaceFormValues, allowed: readonly string[] = []): string | undefined {
  if (country || allowed.length === 1) return country || allowed[0];
  const home = getHomeCountry();
  const isPossible = allowed.length === 0 || allowed.some((code) => code.toUpperCase() === home);
  return !address && isPossible ? home : undefined;
}

export function PlaceEditForm({ ref, defaultValues, styles: look, style, mode, ...content }: PlaceEditFormProps) {
  const { placeType, allowedCountries } = content;
  const [defaults] = useState((): PlaceFormValues => {
    const values = defaultValues ?? {};
    return placeType === 'address' ? { ...values, country: firstCountry(values, allowedCountries) } : values;
  });
  const form = useRef<FormHandle>(null);
  useImperativeHandle(ref, () => ({
    setValue: (name: string, value: unknown) => form.current?.setValue(name, value, { shouldDirty: true }),
    getValues: () => (form.current?.getValues() ?? {}) as PlaceFormValues,
    triggerValidation: async () =>
      (await form.current?.trigger(undefined, { shouldFocus: true, shouldTouch: true })) ?? false,
    isDirty: () => form.current?.formState.isDirty ?? false,
  }));
  return (
    <Form formRef={form} defaultValues={{ ...defaults }} formOptions={CHECKS} mode={mode} styles={look} style={style}>
      <PlaceFormContent {...content} defaults={defaults} />
    </Form>
  );
}

const KEPT = { keepOnManualEdit: true } as const;
const ADDRESS_PARTS = {
  formatted: 'formatted',
  short: 'short',
  position: 'position',
  house: 'house',
  street: 'street',
  city: 'city',
  district: 'district',
  state: 'state',
  postCode: { field: 'postCode', ...KEPT },
  country: { field: 'country', ...KEPT },
} as const;
const WITH_NAME = { ...ADDRESS_PARTS, placeName: { field: 'addressName', onlyIfEmpty: true, ...KEPT } } as const;

const TYPES = [
  { value: 'home', label: 'i18n:places.address.type.home', icon: { name: 'home' } },
  { value: 'work', label: 'i18n:places.address.type.work', icon: { name: 'briefcase' } },
  { value: 'others', label: 'i18n:places.address.type.others', icon: { name: 'location-2' } },
];
/** The field beside it has the type's name. */
const TYPE_CONFIG = { selectConfig: { data: TYPES, showSelectIcon: false, inputMapping: { path: 'icon' } } };
/** Narrower ones, measured in the person's own letters, have no room for three fields in a row. */
const ROOM_FOR_THREE = 380;

function useCountryConfig(allowed: readonly string[] | undefined, near: string): SelectConfig {
  const { currentLanguage } = useTranslation();
  return useMemo(() => {
    const codes = new Set(allowed?.map((code) => code.toUpperCase()));
    const countries = getCountrySelectData(currentLanguage);
    return {
      data: codes.size > 0 ? countries.filter(({ iso2 }) => codes.has(iso2)) : countries,
      itemMapping: { label: 'name', emoji: 'flag', value: 'iso2' },
      valueMapping: { path: 'iso2' },
      searchKeys: ['name', 'iso2'],
      grouping: {
        field: 'iso2',
        sections: [
          { key: 'preferred', title: 'i18n:regions.preferred', values: getPreferredCountries(near) },
          { key: 'other', title: 'i18n:regions.other', rest: true },
        ],
      },
      modalTitle: 'i18n:form.country',
    };
  }, [allowed, near, currentLanguage]);
}

interface ContentProps extends Omit<PlaceEditFormProps, 'ref' | 'defaultValues' | 'styles' | 'style' | 'mode'> {
  readonly defaults: PlaceFormValues;
}

function PlaceFormContent({
  defaults,
  onValuesChange,
  onAddressSelected,
  isEditMode = false,
  placeType = 'place',
  placeCategory,
  showTypeSelector = false,
  allowedCountries,
  requiresPostCode = false,
  addressOrigin,
}: ContentProps) {
  const { t, currentLanguage } = useTranslation();
  const scope = useFormScope();
  if (!scope) throw new Error('The fields of a place stand in a form');
  const { form } = scope;
  const isPlace = placeType === 'place';
  const [country, type, label] = useWatch({ control: form.control, name: ['country', 'type', 'label'] });
  const code = typeof country === 'string' && country ? country.toUpperCase() : undefined;

  useEffect(() => {
    if (!onValuesChange) return;
    onValuesChange(form.getValues() as PlaceFormValues);
    return form.subscribe({
      formState: { values: true },
      callback: ({ values }) => onValuesChange(values as PlaceFormValues),
    });
  }, [form, onValuesChange]);

  const guessed = showTypeSelector && typeof label === 'string' ? guessAddressType(label) : undefined;
  const firstLabel = useRef(label);
  useEffect(() => {
    // What was saved under a name keeps the type that it has.
    if (guessed && label !== firstLabel.current) form.setValue('type', guessed, { shouldDirty: true });
  }, [form, guessed, label]);

  const defaultLabel = defaults.label?.trim();
  const handleAddress = useCallback(
    (address: PlainObject) => {
      const placeName = getText(address, 'placeName')?.trim();
      const wantsLabel = !isPlace && !defaultLabel && form.getValues('type') === 'others';
      if (wantsLabel && placeName) form.setValue('label', placeName, { shouldDirty: true });
      onAddressSelected?.(address as GeocodedAddress);
    },
    [form, isPlace, defaultLabel, onAddressSelected],
  );
  const addressConfig = useMemo((): AddressConfig => {
    const countries = allowedCountries?.length ? allowedCountries : code && [code];
    return {
      displayFormat: 'streetCity',
      origin: addressOrigin ?? undefined,
      ...(countries && { countries }),
      language: code ? getPreferredAddressLanguage(code, currentLanguage) : currentLanguage,
      fieldMappings: isPlace && !isEditMode ? WITH_NAME : ADDRESS_PARTS,
      onAddressSelected: handleAddress,
    };
  }, [allowedCountries, code, addressOrigin, currentLanguage, isPlace, isEditMode, handleAddress]);
  const countryConfig = useCountryConfig(allowedCountries, defaults.country?.toUpperCase() || 'US');

  const isNarrow = useWindowSize().width / getFontScale() < ROOM_FOR_THREE;
  const postCode = (
    <OrvikField
      name="postCode"
      label="i18n:form.postCode"
      required={requiresPostCode}
      maxLength={8}
      autoComplete="postal-code"
      styles={isNarrow ? undefined : WIDE}
    />
  );
  const typeName = TYPES.find(({ value }) => value === type)?.label ?? 'i18n:form.label';
  const phoneCountry = (code ?? defaults.country)?.toLowerCase();
  return (
    <>
      <FormSection>
        {isPlace ? (
          <OrvikField
            name="addressName"
            label={t('form.placeName', { category: placeCategory })}
            autoCapitalize="words"
            required
          />
        ) : null}
        {!isPlace && showTypeSelector ? (
          <FormRow>
            <OrvikField
              name="type"
              type="select"
              accessibilityLabel={t('form.label')}
              clearable={false}
              inputConfigs={TYPE_CONFIG}
              styles={TYPE_STYLES}
            />
            <OrvikField name="label" label={typeName} autoCapitalize="words" />
          </FormRow>
        ) : null}
        <OrvikField name="address" type="address" label="i18n:form.address" required inputConfigs={{ addressConfig }} />
        <FormRow>
          <OrvikField name="level" label="i18n:address.floor" maxLength={8} styles={NARROW} />
          <OrvikField name="unitNo" label="i18n:form.unitNo" maxLength={8} styles={WIDE} />
          {isNarrow ? null : postCode}
        </FormRow>
        {isNarrow ? postCode : null}
        {isPlace ? null : (
          <OrvikField
            name="country"
            type="select"
            label="i18n:form.country"
            required
            clearable={false}
            inputConfigs={{ selectConfig: countryConfig }}
          />
        )}
      </FormSection>
      {isPlace ? (
        <FormSection>
          <OrvikField
            name="phone"
            type="tel"
            label="i18n:form.phone"
            maxLength={15}
            inputConfigs={{ phoneConfig: { initialCountry: phoneCountry } }}
          />
        </FormSection>
      ) : null}
    </>
  );
}

const NARROW = { wrapper: { flex: 2 } };
const WIDE = { wrapper: { flex: 3 } };
const TYPE_STYLES = {
  wrapper: StyleSheet.create({ narrow: { flexBasis: 52, flexGrow: 0 } }).narrow,
  // No label floats above the picture of the type.
  inputStyles: { inputWrapper: { marginTop: 0 } },
};
