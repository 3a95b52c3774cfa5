import examples from 'libphonenumber-js/examples.mobile.json';
import { getCountries, getExampleNumber } from 'libphonenumber-js/max';
import { COUNTRY_DIAL_CODES } from '@/core/countries/codes';
import {
  areMobileNumbersEqual,
  cleanseMobileNumber,
  formatMobileNumber,
  isValidCodeFormat,
  isValidMobileFormat,
  normalizeMobileNumber,
} from './digits';
import {
  detectCountryISO2,
  extractCountryCode,
  formatMobileNumberAdvanced,
  formatPhone,
  isMobileNumber,
  isUnclassifiablePhone,
  parsePhoneDetails,
  readNumber,
  validateMobileNumber,
} from './mobileNumber';
import { countryOfDigits, getPhoneCountries } from './phoneCountries';

const countries = getPhoneCountries('en');
const mobiles = getCountries().flatMap((country) => {
  const number = getExampleNumber(country, examples);
  return number ? [{ country, number }] : [];
});

it('reads a mobile number of every country however it is written', () => {
  expect(mobiles.length).toBeGreaterThan(200);
  const misread = mobiles.flatMap(({ country, number }) => {
    const national = number.formatNational();
    const written = [
      number.number,
      number.number.slice(1),
      number.formatInternational(),
      ` (${number.formatInternational()}) `,
      national,
      national.replace(/\W/g, ''),
      number.nationalNumber,
    ];
    return written.filter((text) => readNumber(text, country)?.number !== number.number).map((text) => [country, text]);
  });
  expect(misread).toEqual([]);
});

it('splits and classifies the stored number of every country', () => {
  const elsewhere = mobiles.filter(({ country, number }) => {
    const stored = number.number.slice(1);
    const { country: found, ...details } = parsePhoneDetails(stored);
    expect(details).toEqual({
      fullNumber: stored,
      countryCode: number.countryCallingCode,
      number: number.nationalNumber,
      valid: true,
    });
    expect(isMobileNumber(number.formatNational(), country)).toBe(true);
    return found !== country;
  });
  // Nothing tells the mobile numbers of these places from those of a neighbour.
  expect(elsewhere.map(({ country }) => country)).toEqual(['AX', 'BL', 'CC', 'CX', 'EH', 'IM', 'MF', 'SJ', 'VA']);
});

it('knows 244 countries with numbers, each by the dial code of the numbering plans', () => {
  expect(countries).toHaveLength(244);
  const others = mobiles.filter(({ country, number }) => COUNTRY_DIAL_CODES[country] !== number.countryCallingCode);
  expect(others.map(({ country }) => country)).toEqual([]);
});

it.each([
  { digits: '65', country: 'SG', why: 'a dial code of its own' },
  { digits: '6', country: undefined, why: 'no dial code yet' },
  { digits: '1', country: 'US', why: 'the main country of a shared code' },
  { digits: '1416', country: 'CA', why: 'an area of another country' },
  { digits: '1', preferred: 'CA', country: 'CA', why: 'the chosen country stays while it can be' },
  { digits: '1212', preferred: 'CA', country: 'US', why: 'and goes when it cannot' },
  { digits: '447911', country: 'GG', why: 'an island' },
  { digits: '7701', country: 'KZ', why: 'one digit after a shared code' },
  { digits: '35840', preferred: 'AX', country: 'AX', why: 'a country that no digits tell from its neighbour' },
  { digits: '', country: undefined, why: 'nothing typed' },
])('$digits is of $country: $why', ({ digits, preferred, country }) => {
  expect(countryOfDigits(digits, preferred)).toBe(country);
});

it('compares numbers by their digits and tells their shape', () => {
  expect(['+65 9123-4567', '0065 9123 4567', '000', undefined].map(cleanseMobileNumber)).toEqual([
    '6591234567',
    '6591234567',
    '',
    '',
  ]);
  expect(['65 9123 4567', '659123456789', '1+2', '++', null].map(normalizeMobileNumber)).toEqual([
    '6591234567',
    '+659123456789',
    '+12',
    '',
    '',
  ]);
  expect(
    ['+6591234567', '6591234567', '0591234567', '123', '+65 9123 4567', '1234567890123456'].map(isValidMobileFormat),
  ).toEqual([true, true, false, false, false, false]);
  expect(['01234', '1234', '123456', '1234 ', '１２３４５'].map(isValidCodeFormat)).toEqual([
    true,
    false,
    false,
    false,
    false,
  ]);
});

it('compares numbers, and writes them as phones dial them', () => {
  const pairs = [
    ['+65 9123 4567', '0065-91234567'],
    ['6591234567', '91234567'],
    ['6591234567', ''],
  ] as const;
  expect(pairs.map(([one, other]) => areMobileNumbersEqual(one, other))).toEqual([true, false, false]);
  const written = [formatMobileNumber('65 9123'), formatMobileNumber('0065 9123', false), formatMobileNumber('abc')];
  expect(written).toEqual(['+659123', '659123', 'abc']);
});

it.each([
  {
    text: '+65 9123 4567',
    code: '65',
    validation: { isValid: true, cleaned: '6591234567', country: 'SG', errors: [] },
  },
  { text: '35840123456', code: '358', validation: { isValid: true, country: 'FI' } },
  { text: '+65 6123 4567', code: '65', validation: { isValid: false, country: 'SG' } },
  { text: '7', code: '7', validation: { isValid: false, errors: ['Invalid mobile number format'] } },
  { text: '', code: '', validation: { isValid: false, cleaned: '', errors: ['Mobile number is required'] } },
])('finds the dial code of "$text" and says what is wrong with it', ({ text, code, validation }) => {
  expect(extractCountryCode(text)).toBe(code);
  expect(validateMobileNumber(text)).toMatchObject(validation);
});

it.each([
  { text: '6591234567', style: false, shown: '9123 4567' },
  { text: '6591234567', style: true, shown: '+65 9123 4567' },
  { text: '+6591234567', style: 'AUTO', country: 'SG', shown: '9123 4567' },
  { text: '+6591234567', style: 'AUTO', country: 'MY', shown: '+65 9123 4567' },
  { text: '+6512345', style: true, shown: '+651 234 5' },
  { text: '0123456', style: false, shown: '0123 456' },
  { text: 'none', style: false, shown: 'none' },
  { text: null, style: true, shown: '' },
] as const)('shows $text ($style) as "$shown"', ({ text, style, shown, ...rest }) => {
  expect(formatMobileNumberAdvanced(text, style, 'country' in rest ? rest.country : undefined)).toBe(shown);
});

it('shows the value of a phone field in international form, also while it is not complete', () => {
  const singapore = countries.find(({ iso2 }) => iso2 === 'SG');
  expect(formatPhone({ number: '91234567', country: singapore })).toMatchObject({
    formattedValue: '+65 9123 4567',
    iso2: 'SG',
    countryName: 'Singapore',
    countryCode: '65',
  });
  const formats = (['NATIONAL', 'E164'] as const).map((format) =>
    formatPhone({ number: '91234567', country: singapore }, format),
  );
  expect(formats.map(({ formattedValue }) => formattedValue)).toEqual(['9123 4567', '+6591234567']);
  expect(formatPhone({ number: '9' }).formattedValue).toBe('9');
  expect(formatPhone('')).toEqual({ formattedValue: '' });
});

it('falls back where a number cannot be read', () => {
  expect(parsePhoneDetails('12')).toEqual({ fullNumber: '12', countryCode: '', number: '12', valid: false });
  expect([detectCountryISO2(), detectCountryISO2('12'), detectCountryISO2('+6591234567')]).toEqual(['US', 'US', 'SG']);
  expect([isUnclassifiablePhone('12', 'SG'), isUnclassifiablePhone('91234567', 'SG')]).toEqual([true, false]);
});
