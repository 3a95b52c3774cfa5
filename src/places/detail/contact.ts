import { cleanseMobileNumber } from '@/core/phone/digits';
import type { Place } from '@/data/records/places/place';
import { addressOf } from '@/platform/address';
import { links } from '@/platform/links';

/** The address that dials a place. Its whole number begins with the country's code, but has no plus. */
export function getPhoneLink({ phoneList }: Pick<Place, 'phoneList'>): string | undefined {
  const [phone] = phoneList;
  const digits = cleanseMobileNumber(phone?.fullNumber);
  if (digits) return `tel:+${digits}`;
  const number = phone?.number?.trim();
  return number ? `tel:${number}` : undefined;
}

export function callPlace(place: Pick<Place, 'phoneList'>): void {
  const link = getPhoneLink(place);
  // A tablet without a dialler has shown its own message.
  if (link) links.open(addressOf(link)).catch(() => undefined);
}
