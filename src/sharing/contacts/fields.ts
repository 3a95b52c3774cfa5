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

export const isEmptyName = (value: unknown): boolean => typeof value !== 'string' || value.trim() === '';

/** What isn't there is not wrong. */
export const validateContactFields = ({ name, mobile, email, personId }: ContactFields) => ({
  hasValidEmail: !email || isValidEmailFormat(email),
  hasValidName: !name || isValidNameLength(name),
  hasAnyContactMethod: Boolean(mobile || email || personId),
  normalizedEmail: email && normalizeEmail(email),
  normalizedName: name && normalizeName(name),
});

export function validateContact(contact: ContactFields) {
  const { name, mobile } = contact;
  const { hasValidEmail, hasValidName, hasAnyContactMethod } = validateContactFields(contact);
  const errors = [
    mobile && !isValidMobileNumber(mobile) && 'Invalid mobile number format',
    !hasValidEmail && 'Invalid email format',
    !hasValidName && `Name cannot exceed ${LONGEST_NAME} characters`,
    !hasAnyContactMethod && 'Contact must have at least one contact method (mobile, email, or personId)',
  ].filter((error) => typeof error === 'string' && error !== '');
  return { isValid: errors.length === 0, contact, errors, warnings: isEmptyName(name) ? ['Contact has no name'] : [] };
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
