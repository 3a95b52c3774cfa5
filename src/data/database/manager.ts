/**
 * Opens the app's one database, once a process, and hands it to everybody.
 *
 * A missing file is filled from the shipped seed. A damaged file, one of an older version and one
 * with other schemas are replaced by the seed, and synchronisation brings the rest back. A
 * replacement can be cut short at any point, so its steps stand in this order: unsent changes are
 * kept, then the sync cursors go, then the file. Whatever is left, the next process carries it on.
 */
import { crashReporter } from '@/core/crash/crashReporter';
import { messageOf } from '@/core/errors/caught';
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { databaseFiles, openDatabase } from '@/platform/database';
import { DATABASE_FILE_DAMAGED, type Database, type DatabaseConfig } from '@/platform/database/types';
import { CURRENT_SCHEMA_VERSION, DB_PATH } from './databaseFile';
import { clearRealmInstance, getRealmInstance, setRealmInstance } from './handle';
import { allSchemas } from './schemas';
import { applyBundledSeedIfNeeded, resetSeedState } from './seed';
import { deleteSyncCursors } from './syncCursors';
import { followUnsent, keepUnsent, readOutbox, readUnsent } from './unsent';
import {
  type CapturedDirtyRecords,
  captureDirtyRecords,
  clearUpgradeDetected,
  getCapturedDirtyRecords,
  restoreCapturedDirtyRecords,
  runMigrations,
  wasUpgradeDetected,
} from './upgrade';

export { CURRENT_SCHEMA_VERSION, DB_PATH };

const MIB = 1024 * 1024;
const COMPACT_ABOVE_BYTES = 50 * MIB;
const NOT_OPEN = 'Database not initialized';
/** What the engine says, in lower case, of a file that is damaged or not its own. */
const CORRUPTION_TEXTS = [DATABASE_FILE_DAMAGED, 'database disk image is malformed', 'invaliddatabase', 'top ref dead'];
/** Set while an old file is open and not yet replaced; the engine has already given it the new version. */
const REPLACEMENT_DUE_KEY = 'database.replacement.due';
/** Set when a record could not be read: the file opens all the same, and would fail there for ever. */
const DAMAGED_KEY = 'database.damaged';

/** Notes for the next process. */
const notes = () => openStore(MMKV_INSTANCE_IDS.VERSION);

const log = logger('DatabaseManager');
const configLog = logger('DatabaseConfig');

function shouldCompact(totalBytes: number, usedBytes: number): boolean {
  const compact = totalBytes > COMPACT_ABOVE_BYTES && totalBytes - usedBytes > totalBytes / 2;
  const inMib = (bytes: number): string => (bytes / MIB).toFixed(1);
  configLog.debug(compact ? 'COMPACTING' : 'skip', { totalMB: inMib(totalBytes), usedMB: inMib(usedBytes) });
  return compact;
}

export const REALM_CONFIG: DatabaseConfig = {
  path: DB_PATH,
  schemaVersion: CURRENT_SCHEMA_VERSION,
  schema: allSchemas,
  onMigration: runMigrations,
  shouldCompact,
};

function isCorruption(failure: unknown): boolean {
  const text = messageOf(failure).toLowerCase();
  return CORRUPTION_TEXTS.some((known) => text.includes(known));
}

async function applySeed(failureMessage: string, force = false): Promise<void> {
  try {
    await applyBundledSeedIfNeeded({ force });
  } catch (cause) {
    log.warn(failureMessage, {}, cause);
  }
}

/** The seed, the cursors and the kept records belong to the app's own file; others are opened as they are. */
const isAppFile = (path: string): boolean => path === DB_PATH;

async function replaceFile(path: string, seedFailureMessage: string): Promise<void> {
  if (!isAppFile(path)) return databaseFiles.delete(path);
  deleteSyncCursors();
  // Forgotten first: a process that finds no file and no seed version applies the seed.
  resetSeedState();
  await databaseFiles.delete(path);
  notes().delete(REPLACEMENT_DUE_KEY);
  notes().delete(DAMAGED_KEY);
  await applySeed(seedFailureMessage, true);
}

/** Should the shipped file be of an older build, its rows are carried over: there is nothing better to replace it by. */
const openShipped = (config: DatabaseConfig): Promise<Database> => openDatabase({ ...config, onMigration: undefined });

export class DatabaseManager {
  private static instance: Database | null = null;
  private static isInitialized = false;
  private static initializationPromise: Promise<Database> | null = null;
  private static recoveryAttempted = false;
  private static stopFollowing: (() => void) | null = null;

  /** This start, or an earlier one that was cut short, replaced the file; the signed-in start clears it. */
  static upgradeOccurred = false;

  static initialize(config: DatabaseConfig = REALM_CONFIG): Promise<Database> {
    if (DatabaseManager.initializationPromise) return DatabaseManager.initializationPromise;
    if (DatabaseManager.instance) return Promise.resolve(DatabaseManager.instance);
    const opening = DatabaseManager.open(config).catch((cause: unknown) => {
      if (DatabaseManager.initializationPromise === opening) DatabaseManager.initializationPromise = null;
      throw cause;
    });
    DatabaseManager.initializationPromise = opening;
    return opening;
  }

  static getInstance(): Database {
    return getRealmInstance();
  }

  static getInitializationPromise(): Promise<Database> | null {
    return DatabaseManager.initializationPromise;
  }

  /** Also true while opening: who needs the database at once waits for `getInitializationPromise`. */
  static checkIsInitialized(): boolean {
    return DatabaseManager.isInitialized || DatabaseManager.initializationPromise !== null;
  }

  static close(): void {
    if (DatabaseManager.instance) DatabaseManager.reset();
  }

  static reset(): void {
    DatabaseManager.stopFollowing?.();
    DatabaseManager.stopFollowing = null;
    const { instance } = DatabaseManager;
    if (instance && !instance.isClosed) instance.close();
    DatabaseManager.instance = null;
    DatabaseManager.isInitialized = false;
    DatabaseManager.initializationPromise = null;
    DatabaseManager.upgradeOccurred = false;
    clearRealmInstance();
  }

  static async databaseExists(): Promise<boolean> {
    try {
      return await databaseFiles.exists(DB_PATH);
    } catch (cause) {
      log.debug('Could not look for the database file', {}, cause);
      return false;
    }
  }

  static getStatistics() {
    const { instance } = DatabaseManager;
    if (!instance) throw new Error(NOT_OPEN);
    const count = (type: string): number => {
      try {
        return instance.objects(type).length;
      } catch {
        return 0;
      }
    };
    const types = allSchemas.filter(({ embedded }) => !embedded).map(({ name }) => name);
    return {
      schemaVersion: instance.schemaVersion,
      objectCounts: Object.fromEntries(types.map((type) => [type, count(type)])),
      databaseSize: 0,
      lastModified: new Date(),
    };
  }

  static healthCheck(): { isHealthy: boolean; issues: string[]; schemaVersion?: number } {
    const { instance } = DatabaseManager;
    if (!instance) return { isHealthy: false, issues: [NOT_OPEN] };
    const { schemaVersion } = instance;
    const issues =
      schemaVersion === CURRENT_SCHEMA_VERSION
        ? []
        : [`Schema version mismatch: expected ${CURRENT_SCHEMA_VERSION}, got ${schemaVersion}`];
    return { isHealthy: issues.length === 0, issues, schemaVersion };
  }

  private static async open(config: DatabaseConfig): Promise<Database> {
    const ofApp = isAppFile(config.path);
    if (ofApp) await applySeed('Initial seed hydration failed, sync will recover');
    let database = await DatabaseManager.openOrRecover(config);
    if (wasUpgradeDetected() || (ofApp && notes().contains(REPLACEMENT_DUE_KEY))) {
      database = await DatabaseManager.replaceOldFile(database, config);
    }
    if (ofApp) {
      await DatabaseManager.takeUpKeptRecords();
      DatabaseManager.stopFollowing = followUnsent(database);
    }
    DatabaseManager.instance = database;
    DatabaseManager.isInitialized = true;
    setRealmInstance(database);
    return database;
  }

  private static async openOrRecover(config: DatabaseConfig): Promise<Database> {
    const { path, onMigration } = config;
    // Noted before the engine stamps the new version on the old file: after a crash nothing else tells.
    const noting: Partial<DatabaseConfig> = {
      onMigration: (oldDatabase, newDatabase) => {
        onMigration?.(oldDatabase, newDatabase);
        if (wasUpgradeDetected()) notes().set(REPLACEMENT_DUE_KEY, true);
      },
      onDamage: () => notes().set(DAMAGED_KEY, true),
    };
    const guarded = isAppFile(path) ? { ...config, ...noting } : config;
    try {
      const isKnownDamaged = isAppFile(path) && notes().contains(DAMAGED_KEY) && !DatabaseManager.recoveryAttempted;
      if (isKnownDamaged) throw new Error(DATABASE_FILE_DAMAGED);
      return await openDatabase(guarded);
    } catch (cause) {
      if (!isCorruption(cause) || DatabaseManager.recoveryAttempted) throw cause;
      DatabaseManager.recoveryAttempted = true;
      log.error('Database corruption detected, attempting recovery', cause);
      crashReporter.notify(cause, (report) => {
        report.metadata.database = { path, action: 'corruption_recovery' };
      });
      if (isAppFile(path)) await keepUnsent(await readOutbox());
      await replaceFile(path, 'Seed re-hydration during corruption recovery failed, sync will recover');
      const database = await openShipped(guarded);
      DatabaseManager.upgradeOccurred = true;
      log.info('Database recovery successful — fresh database created');
      return database;
    }
  }

  private static async replaceOldFile(old: Database, config: DatabaseConfig): Promise<Database> {
    const { path } = config;
    let captured: CapturedDirtyRecords | null;
    try {
      captured = wasUpgradeDetected() ? getCapturedDirtyRecords() : captureDirtyRecords(old);
    } finally {
      old.close();
    }
    DatabaseManager.upgradeOccurred = true;
    clearUpgradeDetected();
    // Handed back at once: the records must not depend on the reopening.
    restoreCapturedDirtyRecords(captured);
    if (isAppFile(path)) await keepUnsent(captured);
    await replaceFile(path, 'Seed re-hydration during schema upgrade failed, sync will recover');
    const database = await openShipped(config);
    log.info('Schema upgrade: file replaced with bundled copy');
    return database;
  }

  /** What this or an earlier process kept of a deleted file, for the signed-in start to upload. */
  private static async takeUpKeptRecords(): Promise<void> {
    try {
      const kept = await readUnsent();
      if (!kept) return;
      DatabaseManager.upgradeOccurred ||= kept.fullSync;
      if (Object.keys(kept.dirtyRecords).length > 0) restoreCapturedDirtyRecords(kept);
    } catch (cause) {
      // The file stays for the next start; this one has a sound database all the same.
      log.error('Kept records can not be read', cause);
    }
  }
}
