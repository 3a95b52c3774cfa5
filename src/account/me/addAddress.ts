/** A new address begins on the screen where addresses are edited, and is there when it is complete. */
import { EventSource, emitSystemEvent } from '@/core/events/bus';
import { Events, NavigationSource } from '@/core/events/catalogue';
import { getPartyServices } from '@/core/services';
import { generateShortId } from '@/core/util/ids';
import { AddressType } from '@/data/records/person/contact';
import { ADDRESS_CONFIG } from '@/forms/catalogue/addressField';
import type { AddItem } from '@/forms/layout/FormArray';

/** Somebody's first address is usually where they live, and the next where they work. */
function nextType(): string {
  const known = new Set((getPartyServices().personService.getPerson()?.addressList ?? []).map(({ type }) => type));
  return [AddressType.HOME, AddressType.WORK].find((type) => !known.has(type)) ?? AddressType.OTHERS;
}

export const addAddress: AddItem = (append) => {
  const addressType = nextType();
  const onSuccess = (result: unknown) => {
    const address = ADDRESS_CONFIG.valueMapping?.transformer?.(result);
    if (address) append({ ...address, id: generateShortId() });
  };
  const params = { addressType, value: { type: addressType }, onSuccess };
  const request = { screen: 'PlaceEdit', placeType: 'address', flowType: NavigationSource.FORM, params };
  emitSystemEvent(Events.NAVIGATION_REQUESTED, request, EventSource.USER, 'MeScreen');
};
