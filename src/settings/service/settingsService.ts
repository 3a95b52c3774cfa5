/**
 * The settings that can change while the app runs: the server's over those of the build, the
 * person's preferences and the developer switches. Every remote call finds its address and its
 * host here. What never changes is read from the base settings themselves. Preferences are read
 * from their record each time: it also changes by other services and by the person's other phones.
 *
 * Loads from the database are complete when they return: the start of the signed-in mode reads a
 * section right after asking for it. What is handed out is shared; callers leave it as it is.
 */
import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { logger } from '@/core/log/logger';
import { APP_STORAGE_KEYS } from '@/core/storage/catalogue';
import { generateId } from '@/core/util/ids';
import { getValue, isObject, listOf } from '@/core/util/objects';
import { SettingsKind } from '@/data/records/device/settings';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { type HostGroup, HostPools } from './hostPools';
import {
  buildLayered,
  getDefaultDeveloper,
  type LayeredSection,
  mergeSettings,
  readPreferences,
  type Section,
  storePreferences,
  unstoredPreferences,
} from './sections';

type SectionName = LayeredSection | 'developer';

/** One member of the section, or a copy of it all. The caller knows what the member holds. */
interface SectionReader {
  (): Section;
  <T = unknown>(key: string): T | undefined;
}

const DEFAULT_REMINDER_DAYS = 14;
const REMINDER_KEYS = ['cardRemindDays', 'offerRemindDays', 'reminders'];

const log = logger('SettingsService');

export class SettingsService {
  private readonly sections: Record<SectionName, Section> = {
    app: {},
    developer: {},
    apis: {},
    discover: {},
    payments: {},
  };
  /** Preferences that their record has no place for. */
  private unstored: Section = {};
  private readonly started = new Map<SectionName, Promise<Section>>();
  private readonly hosts = new HostPools(() => this.sections.apis.host);

  constructor(private readonly eventEmitter: EventBus) {
    eventEmitter.on(Events.SETTINGS_SYNC_COMPLETED, this.handleSettingsSync, 'SettingsService');
  }

  readonly getApp = this.readerOf('app');
  readonly getUser = readerOf(() => mergeSettings(readPreferences(), this.unstored));
  readonly getDeveloper = this.readerOf('developer');
  readonly getAPIs = this.readerOf('apis');
  readonly getDiscover = this.readerOf('discover');
  readonly getPayments = this.readerOf('payments');

  /** A member of the app settings, with what the person has set otherwise. */
  getAppSettings(key: string): unknown {
    const value = this.sections.app[key];
    const own = getValue(this.getUser('settings'), `app.${key}`);
    return isObject(value) && isObject(own) ? { ...value, ...own } : value;
  }

  /** The language that the app speaks. */
  readonly getLocale = (): string => globalI18nManager.getCurrentLanguage();

  readonly loadApp = (): Section => this.replace('app', buildLayered('app'));
  readonly loadAPIs = (): Section => this.replace('apis', buildLayered('apis'));
  readonly loadDiscover = (): Section => this.replace('discover', buildLayered('discover'));
  readonly loadPayments = (): Section => this.replace('payments', buildLayered('payments'));
  readonly loadUser = (): Section => this.getUser();

  readonly loadDeveloper = async (): Promise<Section> => {
    const { success, data } = await SecureStorageService.getCredentials(
      SecurityDomain.APP,
      APP_STORAGE_KEYS.DEVELOPER_SETTINGS,
    );
    return this.replace('developer', success && isObject(data) ? data : getDefaultDeveloper());
  };

  /** What the remote calls need. */
  async initCritical(): Promise<void> {
    this.loadAPIs();
    this.loadPayments();
  }

  async init(): Promise<void> {
    await this.initCritical();
    this.loadApp();
    this.loadDiscover();
    await this.loadDeveloper();
  }

  ensureUser = async (): Promise<Section> => this.getUser();
  /** These three are loaded once. */
  ensureDeveloper = (): Promise<Section> => this.once('developer', this.loadDeveloper);
  ensureDiscover = (): Promise<Section> => this.once('discover', this.loadDiscover);
  ensureApp = (): Promise<Section> => this.once('app', this.loadApp);

  /** Changes preferences, here and on the person's other phones, and announces what other areas follow. */
  setUser(given: Section): Section {
    const { patch, duplicatesRemoved } = withoutRepeatedCards(given);
    const before = this.getUser();
    const previousRegions = before.cardRegions ?? [];
    const previousSortOrder = getValue(before, 'card.sort') ?? before.customSort ?? [];
    storePreferences(patch);
    Object.assign(this.unstored, unstoredPreferences(patch));
    const user = this.getUser();

    const changed = Object.keys(patch);
    const sort = getValue(patch, 'card.sort');
    const announce = (event: string, data: Section): void =>
      this.eventEmitter.emit(event, {
        ...data,
        source: EventSource.SYSTEM,
        settingsId: generateId(),
        personId: 'system',
      });

    if (changed.some((key) => REMINDER_KEYS.includes(key))) {
      announce(Events.SETTINGS_REMINDER_SCHEDULED, {
        ...reminderOf(patch, user),
        scheduledAt: new Date().toISOString(),
        changedKeys: changed.filter((key) => key.includes('RemindDays') || key === 'reminders'),
      });
    }
    if (changed.includes('cardRegions')) {
      announce(Events.SETTINGS_REGIONS_UPDATED, {
        regions: Array.isArray(patch.cardRegions) ? patch.cardRegions : [],
        previousRegions,
        changedKeys: ['cardRegions'],
      });
    }
    if (changed.includes('customSort') || Array.isArray(sort)) {
      announce(Events.SETTINGS_CUSTOM_SORT_UPDATED, {
        sortOrder: sort ?? patch.customSort ?? [],
        previousSortOrder,
        duplicatesRemoved,
        changedKeys: [changed.includes('customSort') ? 'customSort' : 'card.sort'],
      });
    }
    this.eventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'UserSettings' });
    return user;
  }

  async setDeveloper(patch: Section): Promise<Section> {
    const developer = Object.assign(this.sections.developer, patch);
    const { success, error } = await SecureStorageService.storeCredentials(
      SecurityDomain.APP,
      APP_STORAGE_KEYS.DEVELOPER_SETTINGS,
      developer,
    );
    if (!success) log.warn('Failed to persist developer settings', { error });
    this.eventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'Settings' });
    return developer;
  }

  hostPool(group: HostGroup): string[] {
    return this.hosts.pool(group);
  }

  getActiveApiHost(group: HostGroup): { host: string; index: number } {
    return this.hosts.active(group);
  }

  /** Call it with the index that the failed request had read; true when the request is worth another try. */
  failoverApiHost(group: HostGroup, observedIndex: number): boolean {
    return this.hosts.failover(group, observedIndex);
  }

  resetApiHosts(): void {
    this.hosts.reset();
  }

  readonly handleSettingsSync = ({ kinds }: { kinds: readonly unknown[] }): void => {
    if (kinds.includes(SettingsKind.APP)) this.loadApp();
    if (kinds.includes(SettingsKind.APIS)) {
      this.loadAPIs();
      this.resetApiHosts();
    }
    if (kinds.includes(SettingsKind.PAYMENTS)) this.loadPayments();
    if (kinds.includes(SettingsKind.DISCOVER)) this.loadDiscover();
  };

  dispose(): void {
    this.eventEmitter.off(Events.SETTINGS_SYNC_COMPLETED, this.handleSettingsSync);
  }

  private readerOf(name: SectionName): SectionReader {
    return readerOf(() => this.sections[name]);
  }

  private replace(name: SectionName, section: Section): Section {
    this.sections[name] = section;
    return section;
  }

  private once(name: SectionName, load: () => Section | Promise<Section>): Promise<Section> {
    const started = this.started.get(name) ?? Promise.resolve(load());
    this.started.set(name, started);
    return started;
  }
}

function readerOf(section: () => Section): SectionReader {
  const read = (key?: string): unknown => (key === undefined ? { ...section() } : section()[key]);
  return read as SectionReader;
}

/** The same card twice in the person's order would be drawn twice. */
function withoutRepeatedCards(patch: Section): { patch: Section; duplicatesRemoved: unknown[] } {
  const sort = listOf(getValue(patch, 'card.sort'));
  const duplicatesRemoved = sort.filter((id, index) => sort.indexOf(id) !== index);
  if (!duplicatesRemoved.length || !isObject(patch.card)) return { patch, duplicatesRemoved };
  log.warn('Duplicates in customSortIds removed', { duplicatesRemoved });
  return { patch: { ...patch, card: { ...patch.card, sort: [...new Set(sort)] } }, duplicatesRemoved };
}

function reminderOf(patch: Section, user: Section): { reminderType: 'card' | 'offer'; intervalDays: unknown } {
  const { cardRemindDays, offerRemindDays, reminders } = patch;
  const onlyOffers = Boolean(getValue(reminders, 'offer')) && !getValue(reminders, 'card');
  const isOffer = offerRemindDays !== undefined || (onlyOffers && cardRemindDays === undefined);
  return {
    reminderType: isOffer ? 'offer' : 'card',
    intervalDays:
      cardRemindDays ??
      offerRemindDays ??
      getValue(user, 'reminders.card.days') ??
      getValue(user, 'reminders.offer.days') ??
      DEFAULT_REMINDER_DAYS,
  };
}

export const createSettingsService = (eventEmitter: EventBus): SettingsService => new SettingsService(eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    settingsService: SettingsService;
  }
  interface ReceptionServices {
    settingsService: SettingsService;
  }
}
