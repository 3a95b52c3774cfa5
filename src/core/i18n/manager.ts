/**
 * Starts translation and keeps it in the language of the installation.
 *
 * Texts come from a plain look-up as soon as the start language's table is there, and from the
 * translation library once that is set up. The manager outlives both modes: the end of one only
 * drops the subscription, and the next `init` takes it up again with whatever was missed.
 */
import { messageOf } from '@/core/errors/caught';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getLanguage } from '@/core/locale/locale';
import { logger } from '@/core/log/logger';
import { syncDateTimeWithI18n } from '@/core/time/dateTimeBridge';
import { setPageLanguage } from '@/platform/pageLanguage';
import { BootTranslator } from './bootTranslator';
import { getBestLanguageMatch, isLanguageSupported, type Language, SUPPORTED_LANGUAGES } from './languages';
import { library, NAMESPACE, setUpLibrary } from './library';
import { isLoaded, loadLanguage } from './loader';

const SOURCE = 'I18nManager';

export class I18nManager {
  private static instance: I18nManager | null = null;

  private readonly logger = logger(SOURCE);
  private bootTranslator: BootTranslator | null = null;
  private running: Promise<void> | null = null;
  private changes: Promise<void> = Promise.resolve();
  /** Held while everything is set up and the installation's language is followed. */
  private unfollow: (() => void) | null = null;

  static getInstance(): I18nManager {
    I18nManager.instance ??= new I18nManager();
    return I18nManager.instance;
  }

  /** Does what is still open: all of it at first, later only what failed or was given up. */
  init(): Promise<void> {
    this.running ??= this.start().finally(() => {
      this.running = null;
    });
    return this.running;
  }

  private async start(): Promise<void> {
    if (this.unfollow) return;
    try {
      const language = this.readLanguage();
      const table = await loadLanguage(language);
      if (!this.bootTranslator) {
        this.bootTranslator = new BootTranslator(table);
        syncDateTimeWithI18n(language);
        setPageLanguage(language);
        globalEventEmitter.emit(Events.I18N_INITIALIZED, { language }, SOURCE);
      }
      if (!library.isInitialized) await setUpLibrary(language, table);
      else if (language !== this.getCurrentLanguage()) await this.changeLanguage(language);
      this.follow();
    } catch (cause) {
      this.logger.error('Failed to initialize i18n system', undefined, cause);
      this.publishError('initialization', cause, 'en');
      throw cause;
    }
  }

  private readLanguage(): Language {
    const languageCode = getLanguage();
    try {
      return getBestLanguageMatch([languageCode]);
    } catch (cause) {
      this.logger.warn('Failed to map language code, using English', { languageCode }, cause);
      return 'en';
    }
  }

  private follow(): void {
    this.unfollow = globalEventEmitter.on(Events.INSTALLATION_LANGUAGE_UPDATED, async ({ language }) => {
      try {
        await this.changeLanguage(language);
      } catch (cause) {
        this.logger.warn('Failed to update language on INSTALLATION_LANGUAGE_UPDATED', undefined, cause);
      }
    });
  }

  /**
   * Any text becomes a language of the app, English when nothing fits. One change after the
   * other, or a table that loads slowly would win over a language chosen later.
   */
  changeLanguage(wanted: unknown): Promise<void> {
    const change = this.changes.then(() => this.switchTo(wanted));
    this.changes = change.catch(() => undefined);
    return change;
  }

  private async switchTo(wanted: unknown): Promise<void> {
    try {
      const language = typeof wanted === 'string' ? getBestLanguageMatch([wanted]) : String(wanted);
      if (!isLanguageSupported(language)) throw new Error(`Unsupported language: ${language}`);
      await this.addTable(language);
      const previousLanguage = this.getCurrentLanguage();
      await library.changeLanguage(language);
      syncDateTimeWithI18n(language);
      setPageLanguage(language);
      if (language !== previousLanguage) {
        globalEventEmitter.emit(Events.I18N_LANGUAGE_CHANGED, { language, previousLanguage }, SOURCE);
      }
    } catch (cause) {
      this.logger.error('Failed to change language', { language: wanted }, cause);
      this.publishError('language_change', cause, wanted);
      throw cause;
    }
  }

  private async addTable(language: Language): Promise<void> {
    if (library.hasResourceBundle(language, NAMESPACE) && isLoaded(language)) return;
    try {
      // Area by area: merging deeper would write into a table that already serves.
      library.addResourceBundle(language, NAMESPACE, await loadLanguage(language));
    } catch (cause) {
      this.logger.error('Error handling resource bundle', { language }, cause);
      throw cause;
    }
  }

  private publishError(type: string, cause: unknown, language: unknown): void {
    const error = messageOf(cause);
    globalEventEmitter.emit(Events.I18N_ERROR, { type, error, language }, SOURCE);
  }

  getCurrentLanguage(): string {
    return library.language || 'en';
  }

  isReady(): boolean {
    return this.bootTranslator !== null;
  }

  getBootTranslator(): BootTranslator | null {
    return this.bootTranslator;
  }

  getStats() {
    return {
      isInitialized: this.isReady(),
      isReady: this.isReady(),
      currentLanguage: this.getCurrentLanguage(),
      availableLanguages: SUPPORTED_LANGUAGES,
    };
  }

  dispose(): void {
    this.unfollow?.();
    this.unfollow = null;
  }
}

export const globalI18nManager = I18nManager.getInstance();
