/** Keeps the date formatter in the language of the app. */
import { isLanguageSupported, type Language } from '@/core/i18n/languages';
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

export function syncDateTimeWithI18n(language: string): void {
  try {
    const name = isLanguageSupported(language) ? LOCALE_LANGUAGE[language] : 'en';
    if (formatDateTime.locale() === name) return;
    formatDateTime.locale(name);
    log.debug(`Synced locale to ${name}`);
  } catch (cause) {
    log.warn('Failed to sync DateTime locale with i18n', undefined, cause);
  }
}
