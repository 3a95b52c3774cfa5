/** An address as an order needs it: in one line for people, in its parts for the courier and the price. */

import { resolveAddress } from '@/core/addresses/addresses';
import { translate } from '@/core/i18n/translate';
import { type Address, AddressType } from '@/data/records/person/contact';
import type { Destination } from '../../bagRecord';
import type { AddressParts, FulfillmentChoice } from '../fulfillmentChoice';

export type DeliveryAddress = Pick<FulfillmentChoice, 'address' | 'addressParts' | 'shortAddress' | 'addressLabel'>;
export type Known = Partial<Address>;

export const labelOf = ({ label, type }: Known): string | undefined => {
  if (label) return label;
  return type === AddressType.HOME || type === AddressType.WORK ? translate(`places.address.type.${type}`) : undefined;
};

const partOf = (text: string | null | undefined): string | undefined => text || undefined;

/** Where a bag goes already, as it was chosen. */
export function deliveryAddressOf({ type, formatted, short, name, ...parts }: Destination): DeliveryAddress {
  const { street, house, level, unit, city, state, postCode, country, geo } = parts;
  return {
    address: formatted,
    addressParts: { street, house, level, unit, city, state, postCode, country, geo },
    shortAddress: short,
    addressLabel: name,
  };
}

export function answerOf(address: Known): DeliveryAddress {
  const { local = '', short } = resolveAddress(address);
  const { geo } = address;
  const addressParts: AddressParts = {
    street: partOf(address.street),
    house: partOf(address.house),
    level: partOf(address.level),
    unit: partOf(address.unit),
    city: partOf(address.city),
    state: partOf(address.state),
    postCode: partOf(address.postCode),
    country: partOf(address.country),
    ...(geo && { geo: { type: geo.type, coordinates: [...geo.coordinates] } }),
  };
  return { address: local, addressParts, shortAddress: short || local, addressLabel: labelOf(address) };
}
