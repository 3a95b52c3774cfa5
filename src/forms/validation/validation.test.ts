import type { JsonSchema } from '@/forms/definition/jsonSchema';
import type { InputRules } from '@/forms/inputs/kit/contract';
import { resolveValidationMessage } from './messages';
import { matchesSchema } from './schemaValidator';
import { validateForm } from './validateForm';
import { validateInput } from './validateInput';

const SCHEMA: JsonSchema = {
  type: 'object',
  required: ['name', 'gender'],
  properties: {
    name: { type: 'string', minLength: 2, format: 'name' },
    email: { type: 'string', format: 'email', default: '' },
    gender: { type: ['string', 'null'], enum: ['f', 'm', null] },
    terms: { type: ['boolean', 'null'], const: true },
    contact: { type: 'object', required: ['mail'], properties: { mail: { type: 'string', format: 'email' } } },
    order: { type: 'object' },
    guests: { type: 'integer', maximum: 4 },
    weight: { type: 'number', maximum: 2 },
    postCode: { type: 'string', pattern: '^\\d{6}$' },
    birth: { type: 'object', birthDate: { minAge: 13, maxAge: 100 } },
    from: { type: 'string', format: 'date-time' },
    until: { type: 'string', format: 'date-time', dateAfter: { $data: '1/from', label: 'i18n:form.joinDate' } },
    phones: {
      type: 'array',
      items: { type: 'object', required: ['number'], properties: { number: { minLength: 3 } } },
    },
    tags: { type: 'array', items: { type: 'string' } },
  },
};
const GOOD = { name: 'Mira', gender: null, terms: true };

beforeEach(() => jest.useFakeTimers({ now: new Date(2026, 5, 15) }));
afterEach(() => jest.useRealTimers());

it.each([
  ['all that is asked', {}, {}],
  ['an optional e-mail address left blank', { email: '' }, {}],
  ['an optional e-mail address of blanks', { email: '  ' }, {}],
  ['a required e-mail address of blanks', { contact: { mail: ' ' } }, { 'contact.mail': 'isRequired' }],
  ['a number as it was typed', { guests: '3' }, {}],
  ['decimals behind a comma', { weight: '1,5' }, {}],
  ['what could be thousands', { weight: '1,500' }, { weight: 'invalid' }],
  ['blanks around an e-mail address', { email: ' mira@mail.test ' }, {}],
  ['a stored number where the schema wants text', { postCode: 123456 }, {}],
  ['a text where the schema says "object"', { order: 'family,given' }, {}],
  ['the warnings of the last check', { __warnings: { name: { message: 'odd' } } }, {}],
  ['a required text left empty', { name: '' }, { name: 'isRequired' }],
  ['a name that is too short', { name: 'M' }, { name: 'minLength?count=2' }],
  ['signs for a name', { name: '--' }, { name: 'name' }],
  ['half an e-mail address', { email: 'mira@' }, { email: 'email' }],
  ['terms not agreed to', { terms: null }, { terms: 'mustAgree' }],
  ['terms never looked at', { terms: undefined }, { terms: 'mustAgree' }],
  ['too many guests', { guests: '5' }, { guests: 'maximum?count=4' }],
  ['a wrong post code', { postCode: '12' }, { postCode: 'invalid' }],
  ['somebody who is 13 tomorrow', { birth: { year: 2013, month: 6, day: 16 } }, { birth: 'minAge?count=13' }],
  ['somebody who is 13 today', { birth: { year: 2013, month: 6, day: 15 } }, {}],
  ['somebody of 101 years', { birth: { year: 1925, month: 1, day: 1 } }, { birth: 'maxAge?count=100' }],
  [
    'an end before the start',
    { from: '2026-05-02T00:00:00.000Z', until: '2026-05-01T00:00:00.000Z' },
    { until: 'dateAfter?date=i18n%3Aform.joinDate' },
  ],
  ['an end without a start', { until: '2026-05-01T00:00:00.000Z' }, {}],
  [
    'rows of a list',
    { phones: [{ number: '123' }, { number: '' }, { number: '1' }], tags: ['a', ''] },
    { 'phones.1.number': 'isRequired', 'phones.2.number': 'minLength?count=3', 'tags.1': 'isRequired' },
  ],
])('judges %s', (_, values, expected) => {
  const { valid, errors } = validateForm(SCHEMA, { ...GOOD, ...values });
  const found = Object.entries(errors).map(([name, { message }]) => [name, message.replace('i18n:validation.', '')]);
  expect(Object.fromEntries(found)).toEqual(expected);
  expect(valid).toBe(found.length === 0);
});

it('misses what must be there also in a form without any value', () => {
  const { valid, errors } = validateForm({ type: 'object', required: ['name'], properties: {} }, {});
  expect([valid, Object.keys(errors)]).toEqual([false, ['name']]);
});

it('warns of what is valid, and only of that', () => {
  const odd = () => 'odd';
  const result = validateForm(SCHEMA, { ...GOOD, email: 'x' }, { name: [() => '', odd], email: odd });
  expect(result).toMatchObject({ valid: false, hasWarnings: true, warnings: { name: { message: 'odd' } } });
  expect(result.warnings.email).toBeUndefined();
});

it('holds nobody up for a schema that nobody can use', () => {
  const broken: JsonSchema = { properties: { a: { pattern: '(' }, email: { format: 'email' } } };
  expect(validateForm(broken, { a: 'x' }).valid).toBe(true);
  expect(validateForm(broken, { a: 'x', email: 'x' }).valid).toBe(false);
});

it('takes frozen schemas, as stored forms are', () => {
  const schema = Object.freeze({ properties: Object.freeze({ a: Object.freeze({ type: 'string' }) }) });
  expect(validateForm(schema, { a: true }).valid).toBe(false);
  expect(matchesSchema(schema, { a: 'x', b: undefined })).toBe(true);
});

it.each<[unknown, InputRules, string]>([
  ['', { required: true }, 'isRequired'],
  [false, { required: true, type: 'switch' }, ''],
  [false, { required: true, type: 'checkbox' }, 'isRequired'],
  ['', { minLength: 3, type: 'email' }, ''],
  [' ', { required: true, type: 'email' }, 'isRequired'],
  ['ab', { minLength: 3 }, 'minLength?count=3'],
  [['a', 'b'], { maxLength: 1 }, 'maxItems?count=1'],
  [[{ option: 'a', quantity: 3 }], { maxLength: 2, type: 'quantityList' }, 'maxItems?count=2'],
  ['x', { type: 'number' }, 'number'],
  ['1,5', { type: 'number', min: 1, max: 2 }, ''],
  [7, { max: 5 }, 'maximum?count=5'],
  ['a b', { type: 'url' }, 'url'],
  ['ab', { pattern: /^\d/g }, 'invalid'],
  ['ab', { pattern: '(' }, ''],
  [{ number: '12', country: {} }, { type: 'tel', schema: { type: 'string', minLength: 3 } }, 'minLength?count=3'],
  [null, { schema: { const: true } }, 'mustAgree'],
])('judges %p by %p', (value, rules, message) => {
  expect(validateInput(value, rules)).toEqual({
    isValid: !message,
    message: message && `i18n:validation.${message}`,
    severity: 'error',
  });
});

it('lets a field add a check of its own, but none overrule the standard ones', () => {
  const warn = { isValid: true, severity: 'warning', message: 'Sure?' } as const;
  expect(validateInput('a', { validate: () => warn })).toEqual(warn);
  expect(validateInput('', { required: true, validate: () => ({ isValid: true }) }).isValid).toBe(false);
  expect(validateInput('a', { validate: () => ({ isValid: true, severity: 'success' }) }).severity).toBe('error');
  expect(validateInput('', { required: true, validate: () => ({ isValid: false, message: 'Mine' }) }).message).toBe(
    'Mine',
  );
  expect(validateInput('a', { softValidators: () => 'Sure?' })).toEqual(warn);
});

it("prefers a field's own words", () => {
  const translate = (label: unknown) => `<${label}>`;
  const own = { isRequired: 'We need this', 'validation.email': 'No address' };
  expect(resolveValidationMessage('i18n:validation.isRequired', own, translate)).toBe('<We need this>');
  expect(resolveValidationMessage('i18n:validation.email?x=1', own, translate)).toBe('<No address>');
  expect(resolveValidationMessage('invalid', own, translate)).toBe('<i18n:validation.invalid>');
  expect(resolveValidationMessage('', own, translate)).toBe('');
});
