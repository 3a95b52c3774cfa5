/**
 * Reads and writes phone numbers by the numbering plans of the world.
 *
 * The library's full plans are used everywhere: with the smaller ones the numbers of some
 * countries, Singapore's among them, have no type, and two sets would be shipped.
 */
import { AsYouType, isSupportedCountry, type PhoneNumber, parsePhoneNumberFromString } from 'libphonenumber-js/max';
import { getHomeCountry } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { cleanseMobileNumber } from './digits';
import type { CountryData } from './phoneCountries';

type Given = string | null | undefined;

const log = logger('phoneValidation');

/** American and Canadian numbers don't tell whether they are mobile ones. */
const EITHER = 'FIXED_LINE_OR_MOBILE';

/** Whether it is a number of one of the types, "MOBILE" or "FIXED_LINE" for example. */
export function isOfType(number: PhoneNumber | undefined, types: readonly string[]): boolean {
  if (!number?.isValid()) return false;
  const type = number.getType();
  return types.some((wanted) => type === wanted || (type === EITHER && EITHER.includes(wanted)));
}

export const isMobile = (number: PhoneNumber | undefined): boolean => isOfType(number, ['MOBILE']);

const readInternational = (text: string) => parsePhoneNumberFromString(text.startsWith('+') ? text : `+${text}`);

/**
 * Without "+" a number can only be read as one of `country`. Many write its dial code all the same;
 * in a few countries such digits would pass for those of a landline.
 */
export function readNumber(text: string, country?: string | null): PhoneNumber | undefined {
  const read = parsePhoneNumberFromString(text, country && isSupportedCountry(country) ? country : undefined);
  if (!read || text.startsWith('+') || isMobile(read)) return read;
  const full = readInternational(text);
  return full?.countryCallingCode === read.countryCallingCode && isMobile(full) ? full : read;
}

export const isMobileNumber = (text: Given, country: Given): boolean =>
  Boolean(text && country) && isMobile(readNumber(text ?? '', country));

/** Whether nobody can say what kind of number it is. */
export const isUnclassifiablePhone = (text: Given, country: Given): boolean =>
  Boolean(text && country) && !readNumber(text ?? '', country)?.isValid();

/** The number's country, else that of the person's home. */
export function detectCountryISO2(text?: Given): string {
  const home = getHomeCountry();
  return (text && readNumber(text, home)?.country) || home;
}

interface PhoneDetails {
  /** Digits with the dial code. */
  readonly fullNumber: string;
  /** The dial code; empty when the number can't be read. */
  readonly countryCode: string;
  /** The number within its country. */
  readonly number: string;
  readonly valid: boolean;
  readonly country?: string;
}

export function parsePhoneDetails(fullNumber: Given): PhoneDetails {
  if (!fullNumber) return { fullNumber: '', countryCode: '', number: '', valid: false };
  const digits = cleanseMobileNumber(fullNumber) || fullNumber;
  const read = readInternational(fullNumber);
  if (!read) return { fullNumber: digits, countryCode: '', number: digits, valid: false };
  return {
    fullNumber: digits,
    countryCode: read.countryCallingCode,
    number: read.nationalNumber,
    valid: read.isValid(),
    country: read.country,
  };
}

/** The dial code; of what no numbering plan knows the first two digits. */
export function extractCountryCode(text: Given): string {
  const isFull = text?.trim().startsWith('+') === true;
  const digits = cleanseMobileNumber(text);
  const read = readInternational(isFull ? (text ?? '') : digits);
  return read && (isFull || read.isValid()) ? read.countryCallingCode : digits.slice(0, 2);
}

interface MobileValidation {
  readonly isValid: boolean;
  /** The digits alone. */
  readonly cleaned: string;
  readonly country?: string;
  /** For developers; people read the texts of `err`. */
  readonly errors: readonly string[];
}

/** Judges a full number. `country` is only handed on. */
export function validateMobileNumber(text: Given, country?: string): MobileValidation {
  const cleaned = cleanseMobileNumber(text);
  if (!cleaned) return { isValid: false, cleaned, country, errors: ['Mobile number is required'] };
  const read = readInternational(text?.startsWith('+') ? text : cleaned);
  const isValid = isMobile(read);
  const errors = isValid ? [] : ['Invalid mobile number format'];
  return { isValid, cleaned, country: country ?? read?.country, errors };
}

/** Groups of three, for what no numbering plan knows. */
function groupDigits(text: string): string {
  const digits = cleanseMobileNumber(text);
  if (!digits) return text;
  const sign = /^[+0]/.exec(text)?.[0] ?? '';
  return sign + digits.replace(/\d{3}(?=\d)/g, '$& ');
}

/** True: international form, false: national form, "AUTO": national for the numbers of `country`. */
type NumberStyle = boolean | 'AUTO';

export function formatMobileNumberAdvanced(text: Given, style: NumberStyle = false, country?: Given): string {
  if (!text) return '';
  const read = readNumber(text, country) ?? readInternational(text);
  if (!read?.isValid()) return groupDigits(text);
  const isInternational = style === 'AUTO' ? !country || read.country !== country : style;
  return isInternational ? read.formatInternational() : read.formatNational();
}

/** A full number, or a number with the country that it was typed for. */
type PhoneValue = string | { readonly number: string; readonly country?: CountryData | null };

interface FormattedPhone {
  readonly formattedValue: string;
  readonly originalValue?: PhoneValue;
  readonly number?: string;
  readonly iso2?: string;
  readonly countryName?: string;
  readonly countryCode?: string;
}

/** What is typed so far, laid out for its country. The library fails on a 0 before numbers of Samoa and Cape Verde. */
export function formatPhoneNumberAsYouType(text: string, country: string): string {
  try {
    if (isSupportedCountry(country)) return new AsYouType(country).input(text);
    log.warn('Unsupported country code for formatting', { country });
  } catch (cause) {
    log.warn('Unsupported country code for formatting', { country }, cause);
  }
  return text;
}

export type PhoneFormat = 'INTERNATIONAL' | 'NATIONAL' | 'E164';

const FORMATS = { INTERNATIONAL: 'INTERNATIONAL', NATIONAL: 'NATIONAL', E164: 'E.164' } as const;

export function formatPhone(
  value: PhoneValue | null | undefined,
  format: PhoneFormat = 'INTERNATIONAL',
): FormattedPhone {
  if (!value) return { formattedValue: '' };
  if (typeof value === 'string') {
    return { formattedValue: formatMobileNumberAdvanced(value, format === 'INTERNATIONAL'), originalValue: value };
  }
  const { number, country } = value;
  const read = readNumber(number, country?.iso2) ?? readInternational(number);
  return {
    formattedValue: read?.format(FORMATS[format]) ?? number,
    originalValue: value,
    number,
    iso2: country?.iso2,
    countryName: country?.name,
    countryCode: country?.dialCode,
  };
}
