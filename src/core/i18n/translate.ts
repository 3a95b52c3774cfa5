/** Texts in the language of the app, for services and any code outside screens; screens use `useTranslation`. */
import { logger } from '@/core/log/logger';
import { withChineseSpaces } from './chineseSpaces';
import { library, NAMESPACE, plainTexts } from './library';
import { globalI18nManager } from './manager';
import type { TranslationKey } from './tables/en/table';
import { missingTranslationTracker } from './trackers';

const log = logger('i18n');
const MISSING = '__MISSING__';

export interface TranslationOptions {
  ns?: string | readonly string[];
  /** Used when the key has no text. */
  defaultValue?: string;
  /** Picks a plural variant. */
  count?: number;
  context?: string;
  /** Everything else fills the placeholders. */
  [placeholder: string]: unknown;
}

export type Translate = (key: TranslationKey, options?: TranslationOptions) => string;
/** For keys that are put together from data: they may have no text, so give a default. */
export type TranslateFromData = (key: string, options?: TranslationOptions) => string;

const firstNamespace = (ns: TranslationOptions['ns'] = NAMESPACE): string =>
  (typeof ns === 'string' ? ns : ns[0]) ?? NAMESPACE;

/**
 * The library's text; a key without one is remembered as missing and stands for itself. A text into which nothing is
 * filled stays the same: each row of a list asks for several.
 */
export function lookUp(key: string, options: TranslationOptions, language: string, onMissing?: () => void): string {
  const place = Object.keys(options).length === 0 ? `${language} ${key}` : null;
  const known = place === null ? undefined : plainTexts.get(place);
  if (known !== undefined) return known;
  const fill = (values: TranslationOptions): unknown =>
    library.t(key, { ns: NAMESPACE, lng: language, returnObjects: true, ...values });
  const isChinese = place === null && language.startsWith('zh');
  const text = isChinese ? withChineseSpaces(options, fill) : fill(options);
  if (text === key) {
    onMissing?.();
    const { ns, defaultValue, context } = options;
    missingTranslationTracker.track({ key, language, namespace: firstNamespace(ns), defaultValue, context });
  }
  if (typeof text !== 'string') return '';
  if (place !== null && text !== key) plainTexts.set(place, text);
  return text;
}

export const translateFromData: TranslateFromData = (key, options = {}) => {
  const language = globalI18nManager.getCurrentLanguage();
  const { ns, defaultValue, count, context, ...params } = options;
  try {
    if (!library.isInitialized) {
      return globalI18nManager.getBootTranslator()?.t(key, params) ?? (defaultValue || key);
    }
    const warn = () => log.warn(`MISSING ${key}@${firstNamespace(ns)} [${language}]`);
    return lookUp(key, options, language, warn) || defaultValue || key;
  } catch (cause) {
    log.warn(`EXCEPTION for key "${key}"`, { language, isInitialized: library.isInitialized }, cause);
    return defaultValue || key;
  }
};

/** A key without a text does not compile. */
export const translate: Translate = translateFromData;

export function hasTranslation(key: string, ns: string = NAMESPACE): boolean {
  if (!library.isInitialized) return false;
  try {
    const options = { defaultValue: MISSING, returnObjects: true };
    const text: unknown = library.t(ns === NAMESPACE ? key : `${ns}:${key}`, options);
    return typeof text === 'string' && text !== MISSING;
  } catch {
    return false;
  }
}

/** The translation of a label that arrived as data ("Service Fee" under "bag.fee.servicefee"), else the label. */
export function translateDataLabel(t: TranslateFromData, prefix: string, defaultValue: string): string {
  const name = defaultValue.toLowerCase().replace(/[^a-z0-9]/g, '');
  return name ? t(`${prefix}.${name}`, { defaultValue }) : defaultValue;
}

/** Texts that stand in one line, or in one name for a screen reader, as the language lists them. Empty ones are left out. */
export const listTexts = (...texts: ReadonlyArray<string | false | 0 | null | undefined>): string =>
  texts.filter(Boolean).join(translate('common.listSeparator', { defaultValue: ', ' }));
