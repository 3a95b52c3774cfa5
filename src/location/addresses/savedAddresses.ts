/** Saved addresses to and from the values of the address form. */

import { resolveAddress } from '@/core/addresses/addresses';
import { type Address, AddressType } from '@/data/records/person/contact';
import type { Coordinates } from '../types';

/** The values of the place and address form. */
export type PlaceFormData = Partial<Omit<Address, 'unit' | 'geo' | 'optIn' | 'valid'>> & {
  /** Street and city in one line. */
  address?: string;
  unitNo?: string | null;
  position?: Coordinates;
};

export function addressToPlaceFormData(address: Address): PlaceFormData {
  const { id, type, label, formatted, short, level, unit, postCode, house, city, district, state, country } = address;
  const [lng, lat] = address.geo?.coordinates ?? [];
  const { streetCity, components } = resolveAddress(address);
  return {
    id,
    type,
    label,
    formatted,
    short,
    level,
    postCode,
    house,
    city,
    district,
    state,
    country,
    unitNo: unit,
    address: streetCity,
    street: components.street,
    position: lat === undefined || lng === undefined ? undefined : { lat, lng },
  };
}

const trimmed = (text: string | null | undefined): string | undefined => text?.trim() || undefined;

export function placeFormDataToAddress(
  form: PlaceFormData,
  base: Partial<Pick<Address, 'type' | 'id' | 'label'>> = {},
): Partial<Address> {
  const { formatted, short, position } = form;
  return {
    type: form.type || base.type || AddressType.OTHERS,
    id: form.id || base.id,
    label: form.label || base.label,
    formatted,
    short,
    street: trimmed(form.street) ?? trimmed(form.address),
    house: trimmed(form.house),
    level: trimmed(form.level),
    unit: trimmed(form.unitNo),
    city: trimmed(form.city),
    district: trimmed(form.district),
    state: trimmed(form.state),
    country: trimmed(form.country),
    postCode: trimmed(form.postCode),
    geo: position && { type: 'Point', coordinates: [position.lng, position.lat] },
  };
}
