/** What could not be translated or formatted in this process, for the debug screens and the event bus. */
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';

const log = logger('i18n');

interface Tracked {
  timestamp: number;
}

interface MissingTranslation extends Tracked {
  key: string;
  language: string;
  namespace: string;
  defaultValue?: string;
  context?: unknown;
}

interface FormattingError extends Tracked {
  /** The kind of formatting that failed. */
  type: string;
  locale: string;
  value: unknown;
  currency?: string;
  error: string;
  fallbackUsed?: unknown;
}

/** The newest entries, oldest first. */
class RecentEntries<Entry extends Tracked> {
  private entries: readonly Entry[] = [];

  constructor(private readonly limit: number) {}

  add(entry: Omit<Entry, 'timestamp'>): void {
    // The compiler does not join an omitted field to a generic type again.
    this.entries = [...this.entries, { ...entry, timestamp: Date.now() } as Entry].slice(-this.limit);
  }

  all(): Entry[] {
    return [...this.entries];
  }

  countBy(field: keyof Entry): Record<string, number> {
    const counts: Record<string, number> = {};
    for (const entry of this.entries) counts[String(entry[field])] = (counts[String(entry[field])] ?? 0) + 1;
    return counts;
  }

  get oldest(): number | null {
    return this.entries[0]?.timestamp ?? null;
  }

  get newest(): number | null {
    return this.entries.at(-1)?.timestamp ?? null;
  }

  clear(): void {
    this.entries = [];
  }
}

const missing = new RecentEntries<MissingTranslation>(200);

const distinctKeys = (entries: readonly MissingTranslation[]): string[] => [...new Set(entries.map(({ key }) => key))];

export const missingTranslationTracker = {
  /** Reports a text once for as long as it is remembered. */
  track(entry: Omit<MissingTranslation, 'timestamp'>): void {
    const { key, language, namespace } = entry;
    if (this.isMissing(key, language, namespace)) return;
    missing.add(entry);
    log.warn('Missing translation', entry);
    globalEventEmitter.emit(
      Events.I18N_ERROR,
      { type: 'missing_translation', error: `Missing translation: ${key}`, key, language, namespace },
      'missingTranslationTracker',
    );
  },
  getMissing: () => missing.all(),
  getMissingForLanguage: (language: string) => missing.all().filter((entry) => entry.language === language),
  getMissingForNamespace: (namespace: string) => missing.all().filter((entry) => entry.namespace === namespace),
  getMissingKeys: () => distinctKeys(missing.all()),
  isMissing: (key: string, language: string, namespace = 'translation') =>
    missing.all().some((entry) => entry.key === key && entry.language === language && entry.namespace === namespace),
  getStats: () => ({
    totalMissing: missing.all().length,
    uniqueKeys: distinctKeys(missing.all()).length,
    byLanguage: missing.countBy('language'),
    byNamespace: missing.countBy('namespace'),
    oldestMissing: missing.oldest,
    newestMissing: missing.newest,
  }),
  exportReport() {
    const languages = Object.keys(missing.countBy('language'));
    return {
      summary: this.getStats(),
      missingByLanguage: Object.fromEntries(
        languages.map((language) => [language, distinctKeys(this.getMissingForLanguage(language))]),
      ),
      details: missing.all(),
    };
  },
  clear: () => missing.clear(),
};

const failures = new RecentEntries<FormattingError>(100);

export const formattingErrorTracker = {
  track(entry: Omit<FormattingError, 'timestamp'>): void {
    const { type, ...facts } = entry;
    failures.add(entry);
    log.warn(`${type} formatting error`, facts);
    globalEventEmitter.emit(
      Events.I18N_ERROR,
      {
        type: 'formatting_error',
        error: entry.error,
        formattingType: type,
        locale: entry.locale,
        currency: entry.currency,
      },
      'formattingErrorTracker',
    );
  },
  getErrors: () => failures.all(),
  getErrorsForLocale: (locale: string) => failures.all().filter((entry) => entry.locale === locale),
  getErrorsForType: (type: string) => failures.all().filter((entry) => entry.type === type),
  getStats: () => ({
    totalErrors: failures.all().length,
    errorsByLocale: failures.countBy('locale'),
    errorsByType: failures.countBy('type'),
    oldestError: failures.oldest,
    newestError: failures.newest,
  }),
  clear: () => failures.clear(),
};
