/** What counts as somebody who can be reached, and how it is written. */
import { normalizeMobileNumber } from '@/core/phone/digits';
import { isEmail } from '@/core/util/text';
import { isValidMobileNumber } from '../rules';

const LONGEST_NAME = 100;

interface ContactFields {
  readonly name?: string;
  readonly mobile?: string;
  readonly email?: string;
  readonly personId?: string;
}

export const normalizeEmail = (text: string): string => text.trim().toLowerCase();
export const normalizeName = (text: string): string => text.trim().replace(/\s+/g, ' ');
export const isValidEmailFormat = (text: string): boolean => isEmail(text.trim());
export const isValidNameLength = (text: string): boolean => text.length > 0 && text.length <= LONGEST_NAME;

export function validateContact(contact: ContactFields) {
  const { name, mobile, email, personId } = contact;
  const errors = [
    mobile && !isValidMobileNumber(mobile) && 'Invalid mobile number format',
    email && !isValidEmailFormat(email) && 'Invalid email format',
    name && !isValidNameLength(name) && `Name cannot exceed ${LONGEST_NAME} characters`,
    !(mobile || email || personId) && 'Contact must have at least one contact method (mobile, email, or personId)',
  ].filter((error) => typeof error === 'string' && error !== '');
  return { isValid: errors.length === 0, contact, errors, warnings: name ? [] : ['Contact has no name'] };
}

const WRITERS = { mobile: normalizeMobileNumber, email: normalizeEmail, name: normalizeName } as const;

/** One change for each field that was written otherwise. */
export function normalizeContact(original: ContactFields) {
  const normalized: { -readonly [Field in keyof ContactFields]: ContactFields[Field] } = { ...original };
  const changes: string[] = [];
  for (const field of ['mobile', 'email', 'name'] as const) {
    const before = original[field];
    const after = before && WRITERS[field](before);
    if (!after || after === before) continue;
    normalized[field] = after;
    changes.push(`${field}: "${before}" is "${after}"`);
  }
  return { original, normalized, changes };
}
