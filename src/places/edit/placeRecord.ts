/**
 * Between the values of the place form and what is stored. An edit begins with what is there: what
 * the form doesn't show, or the person hasn't changed, stays.
 */

import { resolveAddress } from '@/core/addresses/addresses';
import { generateId } from '@/core/util/ids';
import { toPlainObject } from '@/data/records/base/stringified';
import { type Address, AddressType, PhoneType } from '@/data/records/person/contact';
import type { Place } from '@/data/records/places/place';
import type { Values } from '@/data/repositoryBase/modelRepository';
import type { GeocodedAddress } from '@/location/geocoding/types';
import type { Coordinates } from '@/location/types';
import type { PlaceFormValues } from '../PlaceEditForm';

/** An address that belongs to the text in the form, and the text as it was written there. */
export interface KnownAddress {
  readonly text: string;
  readonly parts: Partial<Omit<Address, 'geo' | 'unit' | 'level'>> | GeocodedAddress;
  /** Floor and unit as the lines of the address have them. */
  readonly unit?: string;
  readonly level?: string;
}

export function placeToFormData(place: Place): PlaceFormValues {
  const [address] = place.addressList;
  const [phone] = place.phoneList;
  return {
    addressName: place.name,
    address: resolveAddress(address).streetCity || address?.short || address?.formatted || undefined,
    level: address?.level,
    unitNo: address?.unit,
    postCode: address?.postCode,
    country: address?.country,
    phone: phone?.fullNumber,
  };
}

const filled = (text: string | null | undefined): string | undefined => text?.trim() || undefined;

/** The address of a form's values. `known` tells its parts as long as nobody has written over its text. */
export function buildAddress(values: PlaceFormValues, known: KnownAddress | null): Partial<Address> {
  const entered = {
    level: filled(values.level),
    unit: filled(values.unitNo),
    postCode: filled(values.postCode),
    country: filled(values.country),
  };
  if (!known || known.text !== values.address) {
    return { ...entered, street: filled(values.street) ?? filled(values.address), house: filled(values.house) };
  }
  const { house, street, city, district, state, postCode, country, formatted, short } = known.parts as Partial<Address>;
  const parts = { house, street, city, district, state };
  const whole = { ...parts, ...entered, postCode: entered.postCode ?? postCode, country: entered.country ?? country };
  const isAsWritten =
    filled(known.level) === entered.level && filled(known.unit) === entered.unit && filled(postCode) === whole.postCode;
  // Its own lines are right only for the floor and the unit that they name.
  if (isAsWritten && short) return { ...whole, formatted, short };
  const lines = resolveAddress(whole);
  return { ...whole, formatted: lines.international || undefined, short: lines.short || undefined };
}

interface PlaceInput {
  readonly values: PlaceFormValues;
  readonly known: KnownAddress | null;
  readonly position: Coordinates | null;
  readonly cardId?: string;
  /** The record that is edited. */
  readonly place: Place | null;
}

/** What isn't there is stored as nothing. */
const textOf = (value: unknown): string => JSON.stringify(value, (_name, part: unknown) => part ?? undefined) ?? '';

/** Of an edited place only what is different: the rest may have been changed on another phone. */
export function toPlaceRecord({ values, known, position, cardId, place }: PlaceInput): Values {
  const [address] = place?.addressList ?? [];
  const [phone] = place?.phoneList ?? [];
  const number = filled(values.phone);
  const isSameNumber = number === filled(phone?.fullNumber);
  const geo = position && { type: 'Point', coordinates: [position.lng, position.lat] };
  const owner = cardId ?? place?.cardId;
  const record: Values = {
    type: place?.type || 'store',
    name: values.addressName,
    custom: true,
    ...(owner && { cardId: owner }),
    ...(geo && { geo }),
    ...(!place && values.openingHours && { openingHours: values.openingHours }),
    addressList: [
      {
        ...(known?.text === values.address && toPlainObject(address)),
        id: address?.id ?? generateId(),
        type: address?.type || AddressType.STORE,
        label: values.addressName,
        ...buildAddress(values, known),
        ...(geo && { geo }),
      },
    ],
    // Other numbers of the place stay with one that nobody has changed.
    ...(!isSameNumber && {
      phoneList: number ? [{ id: generateId(), fullNumber: number, type: PhoneType.WORK }] : [],
    }),
  };
  const before: Values = place ? toPlainObject(place) : {};
  return Object.fromEntries(Object.entries(record).filter(([name, value]) => textOf(value) !== textOf(before[name])));
}
