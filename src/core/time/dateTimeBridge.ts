/** Keeps the date formatter in the language of the app. */
import { isLanguageSupported, type Language } from '@/core/i18n/languages';
import { getRegionalLocale } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { formatDateTime } from './formatDateTime';

const log = logger('DateTimeBridge');

/** The date locale of each app language. */
export const LOCALE_LANGUAGE: Readonly<Record<Language, string>> = {
  en: 'en',
  'zh-Hans': 'zh-cn',
  'zh-Hant': 'zh-tw',
  'zh-Hant-HK': 'zh-hk',
  ja: 'ja',
  ko: 'ko',
  id: 'id',
  ms: 'ms',
};

const MONTH_FIRST: ReadonlySet<string> = new Set('US CA PH PR GU VI AS MP UM FM MH PW'.split(' '));

function nameOf(language: Language): string {
  if (language !== 'en') return LOCALE_LANGUAGE[language];
  const [region = ''] = /(?<=-)[A-Z]{2}\b/.exec(getRegionalLocale()) ?? [];
  return region === '' || MONTH_FIRST.has(region) ? 'en' : 'en-gb';
}

/** English follows the region of the phone, too: "2 Jan 1994" for most people, "Jan 2, 1994" for Americans. */
export function syncDateTimeWithI18n(language: string): void {
  try {
    const name = nameOf(isLanguageSupported(language) ? language : 'en');
    if (formatDateTime.locale() === name) return;
    formatDateTime.locale(name);
    log.debug(`Synced locale to ${name}`);
  } catch (cause) {
    log.warn('Failed to sync DateTime locale with i18n', undefined, cause);
  }
}
