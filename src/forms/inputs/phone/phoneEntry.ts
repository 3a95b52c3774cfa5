/**
 * A phone number while it is being typed: the text in the field and the country beside it.
 *
 * A number that begins with "+" says itself which country it is of, any other is one of the
 * chosen country. The text is laid out while it grows at its end; a correction in the middle
 * leaves it alone, since the cursor would jump to the end. It is laid out when the field is left.
 */
import examples from 'libphonenumber-js/examples.mobile.json';
import {
  getExampleNumber,
  isSupportedCountry,
  type PhoneNumber,
  parseIncompletePhoneNumber,
} from 'libphonenumber-js/max';
import { getDialCode } from '@/core/countries/countries';
import { formatPhoneNumberAsYouType, readNumber } from '@/core/phone/mobileNumber';
import { countryOfDigits } from '@/core/phone/phoneCountries';

export interface PhoneEntry {
  readonly country: string;
  readonly text: string;
}

/** Digits and a leading "+" of whatever was typed or pasted; "00" is how many dial a "+". */
const clean = (text: string): string => parseIncompletePhoneNumber(text).replace(/^00(?=[1-9])/, '+');

export const readEntry = ({ country, text }: PhoneEntry): PhoneNumber | undefined => readNumber(clean(text), country);

/** The value of the field: digits with the dial code, also of a number that is not complete. */
export function valueOfEntry(entry: PhoneEntry): string {
  const cleaned = clean(entry.text);
  if (!/\d/.test(cleaned)) return '';
  const full = readEntry(entry)?.number ?? (cleaned.startsWith('+') ? cleaned : getDialCode(entry.country) + cleaned);
  return full.replace('+', '');
}

/** The country that an international number names, as far as the field knows it. */
function countryOf(cleaned: string, current: string, countries: readonly string[]): string | undefined {
  const country = readNumber(cleaned)?.country ?? countryOfDigits(cleaned.slice(1), current);
  return country && countries.includes(country) ? country : undefined;
}

const followCountry = (cleaned: string, current: string, countries: readonly string[]): string =>
  (cleaned.startsWith('+') && countryOf(cleaned, current, countries)) || current;

/** Within its country where the field can show that, else in full. */
export function entryOfValue(value: string, current: string, countries: readonly string[]): PhoneEntry {
  const digits = value.replace(/\D/g, '');
  if (!digits) return { country: current, text: '' };
  const country = countryOf(`+${digits}`, current, countries);
  if (country) {
    const national = readNumber(`+${digits}`)?.formatNational() ?? digits.slice(getDialCode(country)?.length);
    const entry = { country, text: national };
    if (valueOfEntry(entry) === digits) return entry;
  }
  return { country: country ?? current, text: formatPhoneNumberAsYouType(`+${digits}`, current) };
}

/** Whether something behind the change stayed as it was. */
function isWithin(before: string, after: string): boolean {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start += 1;
  return start < shorter && before.at(-1) === after.at(-1);
}

export function typeInto(before: PhoneEntry, typed: string, countries: readonly string[]): PhoneEntry {
  let cleaned = clean(typed);
  const isErased = typed.length < before.text.length && before.text.startsWith(typed);
  // Only a bracket or a blank was erased, which would come back at once: the digit before it is meant.
  if (isErased && cleaned === clean(before.text)) cleaned = cleaned.slice(0, -1);
  const country = followCountry(cleaned, before.country, countries);
  return { country, text: isWithin(before.text, typed) ? typed : formatPhoneNumberAsYouType(cleaned, country) };
}

/** For a field that lays nothing out. */
export const typeAsIs = ({ country }: PhoneEntry, text: string, countries: readonly string[]): PhoneEntry => ({
  country: followCountry(clean(text), country, countries),
  text,
});

/** The same number as one of another country, also when it was typed with its dial code. */
export function moveTo(country: string, entry: PhoneEntry): PhoneEntry {
  const cleaned = clean(entry.text);
  const dialCode = getDialCode(countryOfDigits(cleaned.slice(1))) ?? '';
  const national = cleaned.startsWith('+') ? cleaned.slice(1 + dialCode.length) : cleaned;
  return { country, text: formatPhoneNumberAsYouType(national, country) };
}

/** The entry as it stands when nobody types any more. */
export function settle(entry: PhoneEntry, countries: readonly string[]): PhoneEntry {
  const cleaned = clean(entry.text);
  const read = readEntry(entry);
  if (!read?.isValid()) return { ...entry, text: formatPhoneNumberAsYouType(cleaned, entry.country) };
  if (cleaned.startsWith('+')) return entryOfValue(valueOfEntry(entry), entry.country, countries);
  return { ...entry, text: read.formatNational() };
}

export const mobileOf = (country: string): PhoneNumber | undefined =>
  isSupportedCountry(country) ? getExampleNumber(country, examples) : undefined;

/** To show how a number is written there. */
export const writeExample = (example: PhoneNumber | undefined, isNational: boolean): string =>
  (isNational ? example?.formatNational() : example?.formatInternational()) ?? '';
