import { COUNTRY_DIAL_CODES, SUPPORTED_COUNTRIES } from './codes';
import {
  getAllCountries,
  getCountryByDialCode,
  getCountryCode,
  getCountryISO2,
  getCountryISO3,
  getCountryName,
  getCountryNames,
  getDialCode,
  getFlagEmoji,
  getPhoneCountrySelectData,
  getPreferredCountries,
  searchCountries,
} from './countries';
import { getCurrencyForCountry } from './currencies';

const LANGUAGES = ['en', 'zh-Hans', 'zh-Hant', 'ja', 'ko', 'id', 'ms'];

it('has data for every country', () => {
  expect(SUPPORTED_COUNTRIES).toHaveLength(253);
  expect(new Set(SUPPORTED_COUNTRIES.map(getCountryISO3)).size).toBe(253);
  expect(new Set(Object.values(COUNTRY_DIAL_CODES)).size).toBe(206);
  for (const language of LANGUAGES) {
    const names = Object.values(getCountryNames(language)).map((name) => name?.toUpperCase());
    expect(new Set(names).size).toBe(253);
  }
  const withoutCurrency = SUPPORTED_COUNTRIES.filter((code) => !getCurrencyForCountry(code));
  expect(withoutCurrency).toEqual(['AQ']);
});

it.each([
  { query: 'my', language: 'en', codes: ['MY', 'MM', 'BL'] },
  { query: 'korea', language: 'en', codes: ['KP', 'KR'] },
  { query: 'sau', language: 'en', codes: ['SA', 'GW'] },
  { query: 'sau', language: 'id', codes: ['GW', 'SA'] },
  { query: '44', language: 'en', codes: ['GB', 'GG', 'IM', 'JE'] },
  { query: '+12', language: 'en', codes: [] },
  { query: 'can', language: 'zh-Hans', codes: ['CA', 'IC', 'AS', 'CF', 'DO', 'VA'] },
  { query: 'macau', language: 'en', codes: [] },
  { query: 'macau', language: 'ms', codes: ['MO'] },
  { query: 'cote', language: 'en', codes: ['CI'] },
  { query: 'uk', language: 'en', codes: ['GB', 'UA'] },
  { query: ' ', language: 'en', codes: [] },
])('finds $codes for "$query" in $language', ({ query, language, codes }) => {
  expect(searchCountries(query, language)).toEqual(codes);
});

it.each([
  { text: ' Taiwan ', language: 'ko', code: 'TW' },
  { text: '法属南部领地', language: 'zh-Hans', code: 'TF' },
  { text: 'zz', language: 'en', code: 'ZZ' },
  { text: ' Atlantis ', language: 'en', code: 'Atlantis' },
  { text: '', language: 'en', code: undefined },
])('reads "$text" as $code', ({ text, language, code }) => {
  expect(getCountryCode(text, language)).toBe(code);
});

it('falls back to the English name, then to the code as given', () => {
  expect(getCountryName('tw', 'zh-Hant-HK')).toBe('台灣');
  expect(getCountryName('IC', 'zh-Hans')).toBe('Canary Islands');
  expect(getCountryName('zz', 'en')).toBe('zz');
  expect(getCountryName('', 'en')).toBeUndefined();
});

it('converts between codes', () => {
  expect([getCountryISO3('gb'), getCountryISO2('xkx'), getCountryISO2('abcd')]).toEqual(['GBR', 'XK', 'ABCD']);
  expect([getDialCode(' sg '), getDialCode('SGP'), getDialCode(null)]).toEqual(['65', undefined, undefined]);
  expect(['+44', '1', '7', '+', ''].map(getCountryByDialCode)).toEqual(['GB', 'AG', 'KZ', undefined, undefined]);
  expect(getFlagEmoji('xk')).toBe('🇽🇰');
});

it.each([
  ['US', 'US CA GB AU NZ SG MY ID PH TH VN CN HK MO TW JP KR'],
  ['SG', 'SG MY ID TH VN PH CN HK MO TW JP KR US CA GB AU NZ'],
  ['HK', 'HK MO CN TW SG MY ID PH TH VN JP KR US CA GB AU NZ'],
  ['JP', 'JP KR CN HK MO TW SG MY ID PH TH VN US CA GB AU NZ'],
  ['FR', 'FR US CA GB AU NZ SG MY ID PH TH VN CN HK MO TW JP KR'],
])('a picker opened in %s begins with %s', (country, codes) => {
  expect(getPreferredCountries(country).join(' ')).toBe(codes);
});

it('lists countries by their name', () => {
  expect(getAllCountries('en').slice(0, 3)).toEqual([
    { code: 'AF', name: 'Afghanistan' },
    { code: 'AX', name: 'Åland Islands' },
    { code: 'AL', name: 'Albania' },
  ]);
  expect(getPhoneCountrySelectData('ko').find(({ iso2 }) => iso2 === 'KR')).toEqual({
    iso2: 'KR',
    name: '대한민국',
    flag: '🇰🇷',
    dialCode: '82',
    displayValue: '+82',
  });
});
