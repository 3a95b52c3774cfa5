/**
 * Remembers which version of the app and of the database ran last, and tells by it what kind of
 * start this is: the first one, one after an update, or one after the app was installed anew by a
 * person whose sign-in the phone has kept.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import type { AuthRecord } from '@/data/auth/authState';
import { deviceFacts } from '@/platform/device';
import { localeFacts } from '@/platform/localeFacts';
import { hasV6AuthTokenSource, hasV6Credentials } from './previousGeneration';

const KEYS = { app: 'app.version', firstLaunch: 'app.firstLaunch', schema: 'app.lastSchemaVersion' } as const;

export interface VersionInfo {
  currentVersion: string;
  previousVersion: string | null;
  buildNumber: string;
  isFirstLaunch: boolean;
  /** Any other version ran last, a newer one included. */
  isUpgrade: boolean;
}

const log = logger('VersionTracker');
const store = openStore(MMKV_INSTANCE_IDS.VERSION);

const now = (): string => new Date().toISOString();

export class VersionTracker {
  constructor(private readonly eventEmitter: EventBus) {}

  getVersionInfo(): VersionInfo {
    const { appVersion: currentVersion, buildNumber } = deviceFacts;
    const previousVersion = store.getString(KEYS.app) || null;
    const isFirstLaunch = previousVersion === null;
    const isUpgrade = !isFirstLaunch && previousVersion !== currentVersion;
    return { currentVersion, previousVersion, buildNumber, isFirstLaunch, isUpgrade };
  }

  /** Announces a first start or an update, once: from then on the present version counts as known. */
  async checkVersion(): Promise<VersionInfo> {
    const info = this.getVersionInfo();
    const { currentVersion: version, previousVersion, buildNumber, isFirstLaunch, isUpgrade } = info;
    const timestamp = now();
    if (isFirstLaunch) {
      this.eventEmitter.emit(Events.APP_FIRST_LAUNCH, { version, buildNumber, timestamp });
      log.info(`First launch: v${version} (${buildNumber})`);
    } else if (isUpgrade) {
      this.eventEmitter.emit(Events.APP_UPGRADED, { from: previousVersion, to: version, buildNumber, timestamp });
      log.info(`Upgrade: v${previousVersion} → v${version} (${buildNumber})`);
    }
    store.set(KEYS.app, version);
    if (isFirstLaunch) store.set(KEYS.firstLaunch, timestamp);
    return info;
  }

  getFirstLaunchDate(): Date | null {
    const time = store.getString(KEYS.firstLaunch);
    return time ? new Date(time) : null;
  }

  getLastSchemaVersion(): number | null {
    return store.getNumber(KEYS.schema) ?? null;
  }

  trackSchemaVersion(version: number): void {
    const from = this.getLastSchemaVersion();
    if (from !== null && from !== version) {
      this.eventEmitter.emit(Events.UPGRADER_SCHEMA_MIGRATED, { from, to: version, timestamp: now() });
      log.info(`Schema migration: v${from} → v${version}`);
    }
    store.set(KEYS.schema, version);
  }

  clearVersionData(): void {
    for (const key of Object.values(KEYS)) store.delete(key);
  }
}

let tracker: VersionTracker | null = null;

/** The process's own. Whoever asks first brings the bus on which it tells its news. */
export function getVersionTracker(eventEmitter?: EventBus): VersionTracker {
  if (tracker) return tracker;
  if (!eventEmitter) throw new Error('VersionTracker: eventEmitter required for first initialization');
  tracker = new VersionTracker(eventEmitter);
  return tracker;
}

export function resetVersionTracker(): void {
  tracker = null;
}

export interface LaunchClassification {
  /** The app was installed anew, and the phone still has a complete sign-in. */
  isReinstallReturningUser: boolean;
}

const NO_REINSTALL: LaunchClassification = { isReinstallReturningUser: false };

/** Null for a first launch: what kind it is shows only when the sign-in has been read. */
export const getImmediateLaunchClassification = ({ isFirstLaunch }: VersionInfo): LaunchClassification | null =>
  isFirstLaunch ? null : NO_REINSTALL;

/** Whether this first launch follows the previous app generation. */
export const detectLegacyUpgradeArtifacts = async ({ isFirstLaunch }: VersionInfo): Promise<boolean> =>
  isFirstLaunch && ((await hasV6AuthTokenSource()) || (await hasV6Credentials()));

export function classifyLaunch(
  { isFirstLaunch }: VersionInfo,
  { isAuthenticated, onboarded }: AuthRecord,
  hasLegacyArtifacts: boolean,
): LaunchClassification {
  const isReinstall = isFirstLaunch && !hasLegacyArtifacts && isAuthenticated && onboarded;
  return isReinstall ? { isReinstallReturningUser: true } : NO_REINSTALL;
}

/** Shown while nothing is loaded yet, the translations included. */
const UPGRADING: Readonly<Record<string, string>> = {
  en: 'Upgrading…',
  id: 'Sedang upgrade…',
  ja: 'アップグレード中…',
  ko: '업그레이드 중…',
  ms: 'Sedang dinaik taraf…',
  zh: '升级中…',
  'zh-hant': '升級中…',
  'zh-hk': '升級中…',
  'zh-tw': '升級中…',
  'zh-mo': '升級中…',
};

/** By the device's first language, or the next wider one that has a text. */
export function getUpgradingLabel(): string {
  const [tag = ''] = localeFacts.languageTags();
  const parts = tag.toLowerCase().split('-');
  const tags = parts.map((_, index) => parts.slice(0, parts.length - index).join('-'));
  const known = tags.find((candidate) => Object.hasOwn(UPGRADING, candidate)) ?? 'en';
  return UPGRADING[known] ?? '';
}
