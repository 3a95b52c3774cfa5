/** Where to deliver: one of the person's addresses, or another one, which they may keep. */

import { useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { resolveAddress } from '@/core/addresses/addresses';
import { getCountryName } from '@/core/countries/countries';
import { translate } from '@/core/i18n/translate';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getLanguage } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { getPartyServices } from '@/core/services';
import { generateShortId } from '@/core/util/ids';
import { toPlainObject } from '@/data/records/base/stringified';
import { type Address, AddressType } from '@/data/records/person/contact';
import { addressToPlaceFormData, placeFormDataToAddress } from '@/location/addresses/savedAddresses';
import { PlaceEditForm, type PlaceFormHandle, type PlaceFormValues } from '@/places/PlaceEditForm';
import { getAddressIcon, sortAddressesByType } from '@/settings/person/addressTypes';
import { OrvikChip } from '@/shared/ui/controls/OrvikChip';
import { OrvikChipList } from '@/shared/ui/controls/OrvikChipList';
import { showSystemDialog } from '@/shared/ui/overlays/showSystemDialog';
import { useTheme } from '@/shared/ui/theme/ThemeProvider';
import { answerOf, type DeliveryAddress, type Known, labelOf } from './deliveryAddress';
import { StepFrame, type StepProps } from './StepFrame';

const log = logger('FulfillmentAddress');
const NEW = '__new__';
const CURRENT = '__current__';
/** Nobody there has a postal code. */
const WITHOUT_POST_CODE: ReadonlySet<string> = new Set(['HK', 'MO']);

interface AddressStepProps extends StepProps<DeliveryAddress> {
  /** The address that the bag goes to now. */
  readonly current?: DeliveryAddress;
  /** Codes; everywhere without any. */
  readonly countries?: readonly string[] | null;
}

const isAllowed = (country: string | null | undefined, countries: AddressStepProps['countries']): boolean =>
  !countries?.length || !country || countries.some((code) => code.toUpperCase() === country.toUpperCase());

/** Copies: the records may change while the sheet is open. */
function savedAddresses(countries: AddressStepProps['countries']): Known[] {
  const addresses = [...(getPartyServices().personService.getPerson()?.addressList ?? [])].map(toPlainObject);
  const allowed = addresses.filter(({ country }) => isAllowed(country, countries));
  return sortAddressesByType(allowed.filter(({ id }, at) => allowed.findIndex((other) => other.id === id) === at));
}

/** It may be one that the person didn't want to keep, or keep as it was. */
function unsavedAddress(current: DeliveryAddress | undefined, saved: readonly Known[]): Known[] {
  if (!current || saved.some((address) => resolveAddress(address).local === current.address)) return [];
  return [{ ...current.addressParts, id: CURRENT } as Known];
}

const isFilled = ({ address, country, postCode }: PlaceFormValues): boolean =>
  Boolean(address?.trim() && country?.trim() && (postCode?.trim() || WITHOUT_POST_CODE.has(country.toUpperCase())));

/** The order goes there, whether the address book can be written or not. */
async function keep(how: 'addAddress' | 'replaceAddress', address: Known): Promise<void> {
  try {
    await getPartyServices().personService[how](address);
  } catch (cause) {
    log.warn('An address is not kept', {}, cause);
  }
}

/** Several addresses may be "other" ones: these go by their streets. */
const titleOf = (address: Known): string => labelOf(address) ?? resolveAddress(address).short ?? '';

/** What is to become of a saved address that was changed for this order. */
async function settleChange(values: PlaceFormValues, saved: Known): Promise<Known> {
  const changed = placeFormDataToAddress(values, saved);
  const answer = await showSystemDialog({
    title: translate('bag.address.savePromptTitle'),
    buttons: [
      { title: translate('bag.address.saveAsNew') },
      { title: translate('bag.address.updateAddress', { label: titleOf(saved) }) },
      { title: translate('bag.address.dontSave') },
    ],
  });
  if (answer === 0) {
    const copy = { ...changed, id: generateShortId() };
    await keep('addAddress', copy);
    return copy;
  }
  if (answer === 1 && saved.id) await keep('replaceAddress', { ...changed, id: saved.id });
  return changed;
}

export function AddressStep({ current, countries, onAnswer, ...step }: AddressStepProps) {
  const { t } = useTranslation();
  const { spacing } = useTheme();
  const [saved] = useState(() => {
    const addresses = savedAddresses(countries);
    return [...unsavedAddress(current, addresses), ...addresses];
  });
  const [selectedId, setSelectedId] = useState<string>(() => {
    const isCurrent = (known: Known) => known.id === CURRENT || resolveAddress(known).local === current?.address;
    return (saved.find(isCurrent) ?? saved[0])?.id ?? NEW;
  });
  const selected = saved.find(({ id }) => id === selectedId);
  const defaults = useMemo(
    (): PlaceFormValues => (selected ? addressToPlaceFormData(selected as Address) : {}),
    [selected],
  );
  const [values, setValues] = useState(defaults);
  const form = useRef<PlaceFormHandle>(null);

  const addressOf = async (entered: PlaceFormValues, isChanged: boolean): Promise<DeliveryAddress> => {
    const isSaved = selected !== undefined && selected.id !== CURRENT;
    if (isSaved) return answerOf(isChanged ? await settleChange(entered, selected) : selected);
    if (selected && current && !isChanged) return current;
    const added = { ...placeFormDataToAddress(entered, { type: AddressType.OTHERS }), id: generateShortId() };
    await keep('addAddress', added);
    return answerOf(added);
  };
  const confirm = async () => {
    if (!form.current || !(await form.current.triggerValidation())) return;
    const entered = form.current.getValues();
    if (!isFilled(entered)) return;
    if (!isAllowed(entered.country, countries)) {
      const names = (countries ?? []).map((code) => getCountryName(code, getLanguage()) ?? code);
      const allowedCountries = names.join(t('common.listSeparator'));
      await showSystemDialog({
        title: t('bag.address.invalidCountry'),
        message: t('bag.address.invalidCountryMessage', { allowedCountries }),
      });
      return;
    }
    onAnswer(await addressOf(entered, form.current.isDirty()));
  };
  const nameOf = (address: Known): string | undefined => {
    const { id } = address;
    if (id === NEW) return t('bag.address.new');
    return id === CURRENT ? (current?.addressLabel ?? current?.shortAddress) : titleOf(address);
  };
  return (
    <StepFrame {...step} onAnswer={onAnswer} submit={{ title: t('buttons.confirm'), onPress: confirm }}>
      {saved.length > 0 ? (
        <View style={{ marginHorizontal: -spacing.xl, marginBottom: spacing.md }}>
          <OrvikChipList
            data={[...saved, { id: NEW }]}
            contentContainerStyle={{ paddingHorizontal: spacing.xl }}
            keyExtractor={({ id = '' }) => id}
            renderChip={(entry) => (
              <OrvikChip
                accessibilityRole="radio"
                compact={false}
                icon={{ name: entry.id === NEW ? 'add-card' : getAddressIcon(entry) }}
                label={nameOf(entry)}
                selected={entry.id === selectedId}
                onPress={() => setSelectedId(entry.id ?? NEW)}
              />
            )}
          />
        </View>
      ) : null}
      <PlaceEditForm
        key={selectedId}
        ref={form}
        placeType="address"
        defaultValues={defaults}
        allowedCountries={countries?.length ? countries : undefined}
        requiresPostCode={!WITHOUT_POST_CODE.has(values.country?.toUpperCase() ?? '')}
        onValuesChange={setValues}
      />
    </StepFrame>
  );
}
