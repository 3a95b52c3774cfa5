import { useMemo, useState, useSyncExternalStore } from 'react';
import { getRegionalLocale } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { SUPPORTED_LANGUAGES } from './languages';
import { library } from './library';
import { globalI18nManager } from './manager';
import { hasTranslation, lookUp, type Translate, type TranslateFromData } from './translate';
import { translateEntity, translateEntityFields } from './translateEntity';

const log = logger('i18n');

function subscribe(redraw: () => void): () => void {
  library.on('initialized', redraw);
  library.on('languageChanged', redraw);
  return () => {
    library.off('initialized', redraw);
    library.off('languageChanged', redraw);
  };
}

const readLanguage = (): string | null => (library.isInitialized ? globalI18nManager.getCurrentLanguage() : null);

const useLanguage = (): string | null => useSyncExternalStore(subscribe, readLanguage, readLanguage);

/** Texts of one language; without the library, the default values. */
function translatorOf(language: string | null): TranslateFromData {
  return (key, options = {}) => {
    const { defaultValue } = options;
    try {
      return (language !== null && lookUp(key, options, language)) || (defaultValue ?? key);
    } catch (cause) {
      log.warn(`Translation exception for key "${key}"`, undefined, cause);
      return defaultValue ?? key;
    }
  };
}

async function changeLanguage(language: string): Promise<void> {
  try {
    await globalI18nManager.changeLanguage(language);
  } catch (cause) {
    log.warn('Failed to change language', undefined, cause);
    throw cause;
  }
}

function resolveLocale(): string {
  try {
    return getRegionalLocale();
  } catch (cause) {
    log.warn('Failed to resolve locale', undefined, cause);
    return 'en-US';
  }
}

const getAvailableLanguages = () => SUPPORTED_LANGUAGES;

/** Texts for a screen, which is drawn again when the language changes; `t` is a new function then. */
export function useTranslation() {
  const language = useLanguage();
  const tFromData = useMemo(() => translatorOf(language), [language]);
  const t: Translate = tFromData;
  const [locale] = useState(resolveLocale);
  return {
    t,
    /** For keys that are put together from data. */
    tFromData,
    currentLanguage: language ?? 'en',
    changeLanguage,
    locale,
    isReady: language !== null,
    hasTranslation,
    getAvailableLanguages,
  };
}

/** Both draw the screen again when the language changes; the functions they give stay the same. */
export function useEntityTranslation(): typeof translateEntity {
  useLanguage();
  return translateEntity;
}

export function useEntityTranslationFields(): typeof translateEntityFields {
  useLanguage();
  return translateEntityFields;
}
