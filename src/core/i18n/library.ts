/** The translation library as the app uses it: one instance, one namespace, exact language codes. */
import i18next from 'i18next';
import { getFallbackChain, type Language } from './languages';
import type { TranslationTable } from './tables/shape';

export const NAMESPACE = 'translation';
export const library = i18next;

/** What was looked up of the tables as they stand, by language and key. */
export const plainTexts = new Map<string, string>();

/**
 * Only the tables in use are there: a fallback language counts once its own was added. The
 * chain of the start language stays for the life of the process.
 */
export async function setUpLibrary(language: Language, table: TranslationTable): Promise<void> {
  await library.init({
    lng: language,
    fallbackLng: [...getFallbackChain(language)],
    load: 'currentOnly',
    ns: [NAMESPACE],
    defaultNS: NAMESPACE,
    // Without it a key with dots would also be sought as a flat name.
    ignoreJSONStructure: false,
    interpolation: { escapeValue: false },
    resources: { [language]: { [NAMESPACE]: table } },
    initAsync: false,
  });
  plainTexts.clear();
  library.store.on('added', () => plainTexts.clear());
}
