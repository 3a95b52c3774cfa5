import {
  getBestLanguageMatch,
  getFallbackChain,
  getLanguageDisplayName,
  isLanguageSupported,
  mapDeviceLanguageToSupported,
  NON_LATIN_SCRIPT_CHARACTERS,
  NON_LATIN_SCRIPT_LANGUAGES,
} from './languages';

it.each([
  ['zh-Hant-MO', 'zh-Hant-HK'],
  ['zh-HK', 'zh-Hant-HK'],
  ['zh-Hant-TW', 'zh-Hant'],
  ['zh-TW', 'zh-Hant'],
  ['ZH-HANT', 'zh-Hant'],
  ['zh-Hant-TW-u-fw-mon', 'zh-Hant'],
  ['zh-Hans-HK', 'zh-Hans'],
  ['zh-SG', 'zh-Hans'],
  ['zh', 'zh-Hans'],
  ['en-GB', 'en'],
  ['ms-MY', 'ms'],
  ['id-ID', 'id'],
  ['in-ID', null],
  ['pt-BR', null],
  ['en_US', null],
])('the device language %s is served with %s', (tag, language) => {
  expect(mapDeviceLanguageToSupported(tag)).toBe(language);
});

it('takes the first preferred language that the app speaks', () => {
  expect(getBestLanguageMatch(['fr-FR', 'ja-JP', 'en-US'])).toBe('ja');
  expect(getBestLanguageMatch(['fr', 'de'])).toBe('en');
  expect(getBestLanguageMatch([])).toBe('en');
});

it('compares codes exactly', () => {
  expect(isLanguageSupported('zh-hant')).toBe(false);
  expect(getFallbackChain('zh-hant')).toEqual(['en']);
  expect(getFallbackChain('id')).toEqual(['id', 'ms', 'en']);
  expect(getLanguageDisplayName('fr')).toBe('fr');
});

it('recognises scripts that the platform geocoder handles badly', () => {
  expect(NON_LATIN_SCRIPT_CHARACTERS('Café 東京')).toBe(true);
  expect(NON_LATIN_SCRIPT_CHARACTERS('Kuala Lumpur')).toBe(false);
  expect(NON_LATIN_SCRIPT_LANGUAGES('th')).toBe(true);
  expect(NON_LATIN_SCRIPT_LANGUAGES('ms')).toBe(false);
});
