/** Loads the tables of the app's texts: English is always there, another language's when it is first used. */
import { logger } from '@/core/log/logger';
import { isLanguageSupported, type Language } from './languages';
import { english } from './tables/en/table';
import type { TranslationTable } from './tables/shape';

const log = logger('LanguageLoader');

const TABLES: Readonly<Record<Exclude<Language, 'en'>, () => Promise<{ table: TranslationTable }>>> = {
  'zh-Hans': () => import('./tables/zh-Hans/table'),
  'zh-Hant': () => import('./tables/zh-Hant/table'),
  'zh-Hant-HK': () => import('./tables/zh-Hant-HK/table'),
  ja: () => import('./tables/ja/table'),
  ko: () => import('./tables/ko/table'),
  id: () => import('./tables/id/table'),
  ms: () => import('./tables/ms/table'),
};

const loaded = new Map<string, TranslationTable>([['en', english]]);

/** The table of a language, else the English one; the next request tries again. */
export async function loadLanguage(language: string): Promise<TranslationTable> {
  const known = loaded.get(language);
  if (known) return known;
  try {
    if (!isLanguageSupported(language) || language === 'en') throw new Error(`No table for ${language}`);
    const { table } = await TABLES[language]();
    loaded.set(language, table);
    return table;
  } catch (cause) {
    log.warn(`Failed to load language ${language}`, undefined, cause);
    return english;
  }
}

/** False also while English stands in for the language. */
export const isLoaded = (language: Language): boolean => loaded.has(language);
