/** An address as one field: its short text, and the address editor behind it. */

import { resolveAddress } from '@/core/addresses/addresses';
import { isObject } from '@/core/util/objects';
import type { Address } from '@/data/records/person/contact';
import type { ExtendedConfig } from '@/forms/inputs/kit/inputConfigs';
import {
  addressToPlaceFormData,
  type PlaceFormData,
  placeFormDataToAddress,
} from '@/location/addresses/savedAddresses';

const TEXTS = [
  'type',
  'label',
  'formatted',
  'short',
  'level',
  'unit',
  'unitNo',
  'postCode',
  'house',
  'street',
  'city',
  'district',
  'state',
  'country',
];

/** Cards hold what other versions and the brand's server have written. */
const isAddress = (value: unknown): value is Address & PlaceFormData =>
  isObject(value) && TEXTS.every((name) => ['string', 'undefined'].includes(typeof (value[name] ?? undefined)));

export const addressTypeOf = (value: unknown): string | undefined =>
  isAddress(value) ? value.type?.toLowerCase() : undefined;

export const ADDRESS_CONFIG: ExtendedConfig = {
  source: {
    type: 'navigation',
    config: {
      screen: 'PlaceEdit',
      placeType: 'address',
      getParams: (value) => ({ canDelete: true, addressType: addressTypeOf(value) ?? 'others' }),
    },
  },
  interactionMode: 'input',
  valueMapping: {
    outbound: (value) => (isAddress(value) ? addressToPlaceFormData(value) : undefined),
    transformer: (result) => {
      if (!isAddress(result)) return null;
      const address = placeFormDataToAddress(result);
      return { ...address, geo: address.geo ?? result.geo };
    },
  },
  inputMapping: {
    formatter: (value) => ({
      formattedValue: isAddress(value) ? value.short || value.formatted || resolveAddress(value).short || '' : '',
      originalValue: value,
    }),
  },
};
