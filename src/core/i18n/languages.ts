/**
 * The eight languages of the app: their codes and names, the way from a device's language tag
 * to one of them, and where a missing text is sought next.
 */
export const Language = {
  ENGLISH: 'en',
  CHINESE_SIMPLIFIED: 'zh-Hans',
  CHINESE_TRADITIONAL: 'zh-Hant',
  CHINESE_TRADITIONAL_HK: 'zh-Hant-HK',
  JAPANESE: 'ja',
  KOREAN: 'ko',
  BAHASA_INDONESIA: 'id',
  BAHASA_MELAYU: 'ms',
} as const;
export type Language = (typeof Language)[keyof typeof Language];

export const SUPPORTED_LANGUAGES: readonly Language[] = Object.values(Language);

export const LANGUAGE_NAMES: Readonly<Record<Language, string>> = {
  en: 'English',
  'zh-Hans': '简体中文',
  'zh-Hant': '繁體中文',
  'zh-Hant-HK': '繁體中文(香港)',
  ja: '日本語',
  ko: '한국어',
  ms: 'Melayu',
  id: 'Indonesia',
};

export const LANGUAGE_DISPLAY_NAMES: Readonly<Record<Language, string>> = {
  ...LANGUAGE_NAMES,
  ms: 'Bahasa Melayu',
  id: 'Bahasa Indonesia',
};

export const FALLBACK_CHAINS: Readonly<Record<Language, readonly Language[]>> = {
  en: ['en'],
  'zh-Hans': ['zh-Hans', 'en'],
  'zh-Hant': ['zh-Hant', 'zh-Hans', 'en'],
  'zh-Hant-HK': ['zh-Hant-HK', 'zh-Hant', 'zh-Hans', 'en'],
  ja: ['ja', 'en'],
  ko: ['ko', 'en'],
  ms: ['ms', 'en'],
  id: ['id', 'ms', 'en'],
};

/** The language first assumed for a country; without a row it is English. */
export const COUNTRY_PRIMARY_LANGUAGE: Readonly<Partial<Record<string, Language>>> = {
  CN: 'zh-Hans',
  TW: 'zh-Hant',
  JP: 'ja',
  KR: 'ko',
};

const NON_LATIN_PREFIX = /^(?:zh|ja|ko|ar|he|th|hi|am|ka|km|lo|my|ne|si|bo|ug)/;
const NON_LATIN_CHARACTER =
  /[\u0590-\u05FF\u0600-\u06FF\u0900-\u097F\u0E00-\u0E7F\u2E80-\u9FFF\uAC00-\uD7AF\uF900-\uFAFF\uFE30-\uFE4F]/;

/** Whether a language tag names a language that isn't written in Latin letters. */
export const NON_LATIN_SCRIPT_LANGUAGES = (tag: string): boolean => NON_LATIN_PREFIX.test(tag);

/** Whether a text holds at least one character of such a script. */
export const NON_LATIN_SCRIPT_CHARACTERS = (text: string): boolean => NON_LATIN_CHARACTER.test(text);

export function isLanguageSupported(code: string): code is Language {
  return (SUPPORTED_LANGUAGES as readonly string[]).includes(code);
}

/** A Chinese tag's script decides before its region; without either it means mainland China. */
function chineseOf(tag: string): Language {
  const fromHongKong = tag.includes('hk') || tag.includes('mo');
  if (tag.includes('hans')) return 'zh-Hans';
  if (tag.includes('hant')) return fromHongKong ? 'zh-Hant-HK' : 'zh-Hant';
  if (tag.includes('tw')) return 'zh-Hant';
  return fromHongKong ? 'zh-Hant-HK' : 'zh-Hans';
}

export function mapDeviceLanguageToSupported(deviceTag: string): Language | null {
  // What follows says how to format (Monday comes first: "-u-fw-mon"), in letters that also name places.
  const [tag = ''] = deviceTag.toLowerCase().split('-u-');
  if (tag.startsWith('zh')) return chineseOf(tag);
  const primary = tag.split('-')[0] ?? '';
  return isLanguageSupported(primary) ? primary : null;
}

/** The first preferred language that the app speaks, else English. */
export function getBestLanguageMatch(tags: readonly string[]): Language {
  for (const tag of tags) {
    const language = mapDeviceLanguageToSupported(tag);
    if (language) return language;
  }
  return Language.ENGLISH;
}

export function getFallbackChain(language: string): readonly Language[] {
  return isLanguageSupported(language) ? FALLBACK_CHAINS[language] : FALLBACK_CHAINS.en;
}

export function getLanguageDisplayName(code: string): string {
  return isLanguageSupported(code) ? LANGUAGE_DISPLAY_NAMES[code] : code;
}
