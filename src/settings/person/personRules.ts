/** What the profile data of a person must look like. */
import { cleanseMobileNumber, isValidMobileFormat } from '@/core/phone/digits';
import { getValue, type PlainObject } from '@/core/util/objects';
import { isEmail } from '@/core/util/text';
import { EmailType, PhoneType } from '@/data/records/person/contact';
import { FeatureError } from '@/data/repositoryBase/featureError';
import { isValidName } from './names';

export const PERSON_CONSTANTS = {
  ERRORS: {
    INVALID_DATA: 'PERSON_INVALID_DATA',
    NOT_FOUND: 'PERSON_NOT_FOUND',
    INVALID_EMAIL: 'PERSON_INVALID_EMAIL',
    MOBILE_NOT_UNIQUE: 'PERSON_MOBILE_NOT_UNIQUE',
    REQUIRED_FIELDS_MISSING: 'PERSON_REQUIRED_FIELDS_MISSING',
  },
  DEFAULTS: { OFFSET: 0, LIMIT: 50 },
} as const;
const { ERRORS } = PERSON_CONSTANTS;

export class PersonError extends FeatureError {
  override readonly name = 'PersonError';
}

export const isValidEmail = (text: unknown): boolean => typeof text === 'string' && isEmail(text);

/** However it is written. Several countries have full numbers of fewer than ten digits. */
const isPhone = (phone: unknown): boolean =>
  typeof phone === 'string' && /^\+?[\d\s()-]+$/.test(phone.trim()) && isValidMobileFormat(cleanseMobileNumber(phone));

export function validateEmail(email: unknown): void {
  if (typeof email === 'string' && email.includes('@')) return;
  throw new PersonError('Invalid email format', ERRORS.INVALID_EMAIL);
}

export function validatePhone(phone: unknown): void {
  if (!isPhone(phone)) throw new PersonError('Invalid phone number format', ERRORS.INVALID_DATA);
}

const typeRule =
  (kind: string, known: Readonly<Record<string, string>>) =>
  (entry: unknown): void => {
    const type = getValue(entry, 'type');
    const types = Object.values(known);
    if (types.some((candidate) => candidate === type)) return;
    throw new PersonError(`Invalid ${kind} type: ${type}. Must be one of: ${types.join(', ')}`, ERRORS.INVALID_DATA);
  };

export const validateEmailType = typeRule('email', EmailType);
export const validatePhoneType = typeRule('phone', PhoneType);

export function validateContactTypes({ emailList, phoneList }: PlainObject): void {
  if (Array.isArray(emailList)) emailList.forEach(validateEmailType);
  if (Array.isArray(phoneList)) phoneList.forEach(validatePhoneType);
}

interface ProfileIssue {
  field: string;
  message: string;
  code: string;
  value: unknown;
}

type Rule = readonly [field: string, isBroken: (value: unknown) => boolean, message: string, code: string];

const isNoText = (value: unknown): boolean => value !== undefined && value !== null && typeof value !== 'string';
const isNoName = (value: unknown): boolean => typeof value === 'string' && value !== '' && !isValidName(value);

const PROFILE_RULES: readonly Rule[] = [
  ['givenName', isNoText, 'Given name must be a string', 'INVALID_TYPE'],
  ['familyName', isNoText, 'Family name must be a string', 'INVALID_TYPE'],
  ['email', (value) => Boolean(value) && !isValidEmail(value), 'Invalid email format', 'INVALID_FORMAT'],
  ['mobile', (value) => Boolean(value) && !isPhone(value), 'Invalid mobile number format', 'INVALID_FORMAT'],
];
const NAME_RULES: readonly Rule[] = [
  ['givenName', isNoName, 'Given name contains invalid characters', 'INVALID_NAME_FORMAT'],
  ['familyName', isNoName, 'Family name contains invalid characters', 'INVALID_NAME_FORMAT'],
];

const issuesOf = (profile: PlainObject, rules: readonly Rule[]): ProfileIssue[] =>
  rules
    .filter(([field, isBroken]) => isBroken(profile[field]))
    .map(([field, , message, code]) => ({ field, message, code, value: profile[field] }));

export function validateProfileData(profile: PlainObject) {
  const errors = issuesOf(profile, PROFILE_RULES);
  return { isValid: !errors.length, errors, warnings: [] };
}

export function validateCulturalRules(profile: PlainObject) {
  const errors = issuesOf(profile, NAME_RULES);
  const isValid = !errors.length;
  const culturalRulesApplied = profile.givenName ? ['name_format_validation'] : [];
  return { isValid, nameFormatValid: isValid, culturalRulesApplied, errors };
}

/** A person needs a name, and one way to be reached. */
export function checkRequiredFields({ givenName, emailList, phoneList }: PlainObject) {
  if (isNoText(givenName)) throw new PersonError('Failed to check required fields', ERRORS.REQUIRED_FIELDS_MISSING);
  const isNamed = Boolean(String(givenName ?? '').trim());
  const isReachable = [emailList, phoneList].some((list) => Array.isArray(list) && list.length > 0);
  const missingFields = [...(isNamed ? [] : ['givenName']), ...(isReachable ? [] : ['contact_information'])];
  return {
    isValid: !missingFields.length,
    missingFields,
    conditionalFields: isReachable ? [] : ['emailList', 'phoneList'],
    completionPercentage: ((2 - missingFields.length) / 2) * 100,
  };
}
