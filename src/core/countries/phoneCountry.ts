/**
 * The country of an international phone number ("+65…"); null when it has none or is no number.
 * The numbering plans of the world are loaded when they are first needed.
 */
export async function countryOfPhoneNumber(number: string): Promise<string | null> {
  const { parsePhoneNumberFromString } = await import('libphonenumber-js/max');
  return parsePhoneNumberFromString(number)?.country ?? null;
}
