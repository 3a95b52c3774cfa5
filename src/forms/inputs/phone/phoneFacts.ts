/** What few phone fields ask for. It comes with the forms: the field of the first screen does without. */
import { type PhoneNumber, parsePhoneNumberFromString, validatePhoneNumberLength } from 'libphonenumber-js/max';
import { isOfType } from '@/core/phone/mobileNumber';
import { mobileOf } from './phoneEntry';

const FILLING = '1234567890123';
const MOST_TRIED = 1000;

/** There are examples of mobile numbers only: the first number of about their length that is of the type. */
function findExample(country: string, type: string): PhoneNumber | undefined {
  const mobile = mobileOf(country);
  if (!mobile) return undefined;
  const { length } = mobile.nationalNumber;
  for (let start = 2; start < MOST_TRIED; start += 1) {
    for (const shorter of [0, 1, 2]) {
      const national = (start + FILLING).slice(0, length - shorter);
      const number = parsePhoneNumberFromString(`+${mobile.countryCallingCode}${national}`);
      if (number?.country === country && isOfType(number, [type])) return number;
    }
  }
  return undefined;
}

/** Why a number is none: "TOO_SHORT" for example. */
const findFault = (fullNumber: string): string | null =>
  validatePhoneNumberLength(fullNumber) ?? (parsePhoneNumberFromString(fullNumber)?.isValid() ? null : 'INVALID');

export const phoneFacts = { findExample, findFault };
export type PhoneFacts = typeof phoneFacts;
