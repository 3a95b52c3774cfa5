/**
 * Judges numbers in international form ("+65…") and takes them apart. Anything else is none here; who
 * reads what people have typed or stored uses `mobileNumber.ts`.
 */
import { type PhoneNumber, parsePhoneNumberWithError } from 'libphonenumber-js/max';
import { logger } from '@/core/log/logger';
import { stripMobilePlus } from './digits';

/** Where the product is at home. */
const SUPPORTED_COUNTRIES: readonly unknown[] = 'US CA GB FR DE AU JP TW SG MY IN CN'.split(' ');

const log = logger('phoneValidation');

function read(text: string): PhoneNumber | null {
  try {
    return parsePhoneNumberWithError(text);
  } catch {
    return null;
  }
}

export const isValidPhoneNumber = (text: string): boolean => read(text)?.isValid() === true;
export const formatPhoneNumber = (text: string): string => read(text)?.formatInternational() ?? text;
export const normalizePhoneNumber = (text: string): string =>
  stripMobilePlus(read(text)?.number) || text.replace(/\D/g, '');
export const isSupportedCountry = (text: string): boolean => SUPPORTED_COUNTRIES.includes(read(text)?.country);
export const getCountryCode = (text: string): string | null => read(text)?.country ?? null;
export const getCallingCode = (text: string): string | null => read(text)?.countryCallingCode ?? null;

export function parsePhone(text: string) {
  try {
    const number = parsePhoneNumberWithError(text);
    return {
      fullNumber: stripMobilePlus(number.number),
      countryCode: number.countryCallingCode,
      nationalNumber: number.nationalNumber,
      regionCode: number.country ?? '',
      isValid: number.isValid(),
      type: number.getType()?.toLowerCase(),
    };
  } catch (cause) {
    log.warn('Failed to parse phone number', {}, cause);
    return null;
  }
}

export const PhoneNumberValidator = {
  isValid: isValidPhoneNumber,
  format: formatPhoneNumber,
  normalize: normalizePhoneNumber,
  isSupportedCountry,
  getCountryCode,
  getCallingCode,
};
