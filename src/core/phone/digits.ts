/**
 * Phone numbers as texts, without any numbering plan.
 *
 * Stored and sent are the digits of the international form without "+": 6591234567 for
 * +65 9123 4567.
 */

type Given = string | null | undefined;

/** The digits without leading zeros, so that the ways of writing one number compare equal. */
export const cleanseMobileNumber = (text: unknown): string =>
  typeof text === 'string' ? text.replace(/\D/g, '').replace(/^0+/, '') : '';

export const areMobileNumbersEqual = (one: Given, other: Given): boolean =>
  Boolean(one && other) && cleanseMobileNumber(one) === cleanseMobileNumber(other);

/** As the phone dials it, or without "+" as it is stored. */
export function formatMobileNumber(text: Given, withPlus = true): string {
  const digits = cleanseMobileNumber(text);
  if (!digits) return text ?? '';
  return withPlus ? `+${digits}` : digits;
}

export const stripMobilePlus = (text: Given): string => text?.replace(/^\+/, '') ?? '';

/** What the device's contacts hold: more than ten digits always have a country code. */
export function normalizeMobileNumber(text: Given): string {
  const digits = text?.replace(/\D/g, '') ?? '';
  return digits && (text?.includes('+') || digits.length > 10) ? `+${digits}` : digits;
}

/** Tells the shape only: four to fifteen digits, perhaps after a "+". */
export const isValidMobileFormat = (text: Given): boolean => /^\+?[1-9]\d{3,14}$/.test(text ?? '');

/** The code that proves a number. */
export const isValidCodeFormat = (code: string): boolean => /^[0-9]{5}$/.test(code);
