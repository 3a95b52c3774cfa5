/**
 * Where each section of the settings comes from: the server's settings records over the base
 * settings, the person's preferences record, and the defaults for a device without one.
 */
import { logger } from '@/core/log/logger';
import { BASE_SETTINGS, getAppConfig } from '@/core/settings/baseSettings';
import { generateId } from '@/core/util/ids';
import { getValue, isObject, mergeObject, type PlainObject } from '@/core/util/objects';
import { getRealmInstance } from '@/data/database/handle';
import { copyRow, serializeForSync } from '@/data/records/base/stringified';
import { type Settings, SettingsKind } from '@/data/records/device/settings';
import {
  type UserSettings,
  UserSettingsModel,
  UserSettingsRemindersStringifyObjects,
} from '@/data/records/person/userSettings';
import type { Stored } from '@/platform/database/types';
import { withOwnServers } from './ownServers';

/** A JSON document; its readers share it and leave it as it is. */
export type Section = PlainObject;

const log = logger('SettingsService');

/** Lays the overlay over the base at every depth. A member without a value is skipped, a null replaces. */
export const mergeSettings = (base: Section, overlay: Section): Section => mergeObject(base, copyRow(overlay));

const replaceMembers = (base: Section, overlay: Section): Section => ({ ...base, ...overlay });

const mergeOwnServers = (base: Section, overlay: Section): Section => mergeObject(base, withOwnServers(overlay));

const LAYERED = {
  app: { kind: SettingsKind.APP, base: getAppConfig, lay: mergeSettings, label: 'app' },
  apis: { kind: SettingsKind.APIS, base: () => BASE_SETTINGS.APIs, lay: mergeOwnServers, label: 'APIs' },
  discover: { kind: SettingsKind.DISCOVER, base: () => BASE_SETTINGS.Discover, lay: replaceMembers, label: 'Discover' },
  payments: { kind: SettingsKind.PAYMENTS, base: () => BASE_SETTINGS.Payments, lay: replaceMembers, label: 'Payments' },
} as const;
export type LayeredSection = keyof typeof LAYERED;

export function getSettingsData(record: Pick<Settings, '_data'>): Section {
  try {
    const data: unknown = record._data ? JSON.parse(record._data) : null;
    return isObject(data) ? data : {};
  } catch (cause) {
    log.warn('Failed to parse persisted settings data', {}, cause);
    return {};
  }
}

export function buildLayered(section: LayeredSection): Section {
  const { kind, base, lay, label } = LAYERED[section];
  try {
    // A withdrawn record stays stored; without the test it would rule over its replacement.
    const stored = getRealmInstance().objects<Settings>('Settings').filtered('kind == $0 && deletedAt == null', kind);
    return stored[0] ? lay(base(), getSettingsData(stored[0])) : base();
  } catch (cause) {
    log.warn(`Failed to load ${label} settings`, {}, cause);
    return base();
  }
}

/** There is one person on a device, and so one record. */
const storedPreferences = (): Stored<UserSettings> | undefined =>
  getRealmInstance().objects<UserSettings>('UserSettings')[0];

const PREFERENCES = ['bioAuth', 'scan', 'reminders', 'discover', 'card', 'logs', 'settings'] as const;

/** As the record has them now. What the person never chose is left out. */
export function readPreferences(): Section {
  try {
    const record = storedPreferences();
    if (!record) return getDefaultUser();
    const preferences = serializeForSync(record, UserSettingsModel.stringifyObjects, {
      reminders: { stringifyObjects: UserSettingsRemindersStringifyObjects },
    });
    const chosen = PREFERENCES.map((name) => [name, preferences[name]] as const);
    return Object.fromEntries(chosen.filter(([, value]) => value !== null && value !== undefined));
  } catch (cause) {
    log.warn('Failed to load preferences', {}, cause);
    return getDefaultUser();
  }
}

/** Marks them for upload, like any change of a record. Of a preference with members those stay that are not given. */
export function storePreferences(patch: Section): void {
  try {
    const database = getRealmInstance();
    const record = storedPreferences();
    const known = record ? readPreferences() : {};
    const given = PREFERENCES.filter((name) => patch[name] !== undefined).map((name) => {
      const [before, value] = [known[name], patch[name]];
      return [name, isObject(before) && isObject(value) ? { ...before, ...value } : value] as const;
    });
    if (given.length === 0) return;
    const values = Object.fromEntries(given);
    database.write(() => {
      if (record) UserSettingsModel.update(database, record, values);
      else UserSettingsModel.create(database, values);
    });
  } catch (cause) {
    log.warn('Failed to persist preferences', {}, cause);
  }
}

/** What of them the record has no place for, such as the order of the cards. */
export function unstoredPreferences(patch: Section): Section {
  const names: readonly string[] = PREFERENCES;
  const others = Object.fromEntries(Object.entries(patch).filter(([name]) => !names.includes(name)));
  const sort = getValue(patch, 'card.sort');
  return sort === undefined ? others : { ...others, card: { sort } };
}

const getDefaultUser = (): Section => ({
  bioAuth: true,
  reminders: {
    id: generateId(),
    enabled: true,
    card: { enabled: true, days: 14, time: '09:00', frequency: 'once' },
    offer: { enabled: true, days: 7, time: '18:00', frequency: 'once' },
  },
  discover: {
    id: generateId(),
    enabled: true,
    cards: { enabled: true, categories: [], regions: [], newOnly: false },
  },
  card: { id: generateId(), showHidden: false, view: 'big', order: 'custom', sort: [] },
});

export const getDefaultDeveloper = (): Section => ({
  userDefaultsGroup: 'group.me.orvik.notify',
  dnd: false,
  developer: false,
});
