/**
 * Signing out: what the server lacks is uploaded, then everything of the person leaves the phone.
 * What everybody gets (card masters, merchants, settings) stays.
 *
 * Each step runs whatever became of the others: one that fails must not leave the rest behind for
 * the next person.
 */
import { logger, setErrorRecorder } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { storageHealth } from '@/core/storage/health';
import {
  AUTH_STORAGE_KEYS,
  cacheStorage,
  ENCRYPTION_STORAGE_KEYS,
  MMKV_INSTANCE_IDS,
  openStore,
  reduxStorage,
} from '@/core/storage/stores';
import { getValue } from '@/core/util/objects';
import { decodeJWT } from '@/data/auth/jwt';
import { DatabaseManager } from '@/data/database/manager';
import { deleteSyncCursors } from '@/data/database/syncCursors';
import { deleteUnsent } from '@/data/database/unsent';
import { getCapturedDirtyRecords } from '@/data/database/upgrade';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { SPOT_SESSION_CACHE_KEY } from '@/location/spots/sessionStore';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { clearAuthToken } from '@/remote/service';
import { getSyncEngine, resetSyncEngine, resetSyncOrchestrator, type SyncModel } from '@/remote/sync/models';
import { clearAffinitySeedFlag } from '@/settings/contexts/contextDetection';
import { clearAllTokens } from '@/settings/installation/pushTokens';
import { runAll } from './services/lifetime';
import { notificationManager, passkeyService } from './services/pending';

interface SignOutOptions {
  /** The account is gone: nothing can be uploaded, and nothing is kept for its next sign-in. */
  accountDeleted?: boolean;
}

interface Account {
  accountId: string;
  personId: string;
}

const UPLOADED: readonly SyncModel[] = ['Person', 'Card', 'UserSettings', 'Place', 'WidgetData'];
/** Everybody's records. All others are the person's. */
const KEPT_TYPES: ReadonlySet<string> = new Set(['CardMaster', 'Widget', 'Merchant', 'Settings']);
const CARD_CREDENTIALS = ['api', 'remote', 'payments', 'widgets', 'shop'];
const SYNCED_FOR_PERSON = [
  'Person',
  'Card',
  'Offer',
  'Reward',
  'Message',
  'DiscoverMessage',
  'UserSettings',
  'Action',
  'AppEvent',
  'WidgetData',
  'Installation',
  'Permission',
  'Watchdog',
  'Place',
  'PlaceList',
];
const PERSONAL_STORES = [
  MMKV_INSTANCE_IDS.DISCOVER,
  MMKV_INSTANCE_IDS.OFFER_RESERVATIONS,
  MMKV_INSTANCE_IDS.PASSKEY_PROMPTS,
  MMKV_INSTANCE_IDS.INSTALLATION_CONTEXT,
  MMKV_INSTANCE_IDS.ENGAGEMENT,
  MMKV_INSTANCE_IDS.SSO_COOKIE,
];

const log = logger('LogoutService');

// --- what the server lacks

function hasUnsentWork(): boolean {
  const database = DatabaseManager.getInstance();
  return (
    UPLOADED.some((type) => database.objects(type).filtered('_delta.@count > 0').length > 0) ||
    DeferredOperationsService.getPendingCount() > 0 ||
    database.objects('AppEvent').length > 0
  );
}

async function flush({ accountDeleted = false }: SignOutOptions = {}): Promise<void> {
  if (accountDeleted || !hasUnsentWork()) return;
  log.info('Pre-logout flush: uploading pending local changes...');
  const engine = getSyncEngine();
  await Promise.allSettled([
    DeferredOperationsService.processOperations(),
    // Forced: a run under way may have collected its changes before the latest edit.
    ...[...UPLOADED, 'AppEvent'].map((model) => engine.sync(model, { force: true })),
  ]);
  log.info('Pre-logout flush complete');
}

// --- what leaves the phone

async function readAccount(): Promise<Account | null> {
  const { data } = await SecureStorageService.getCredentials(SecurityDomain.AUTH, AUTH_STORAGE_KEYS.AUTH_TOKEN);
  const claims = decodeJWT(String(getValue(data, 'token')));
  const [accountId, personId] = [getValue(claims, 'user.accountId'), getValue(claims, 'user.personId')];
  if (typeof accountId === 'string' && typeof personId === 'string') return { accountId, personId };
  log.error('Failed to extract account ID for passkey cleanup');
  return null;
}

async function readCardIds(): Promise<string[]> {
  try {
    const database = await DatabaseManager.initialize();
    return database.objects<{ id: string }>('Card').map(({ id }) => id);
  } catch (cause) {
    log.warn('Failed to collect IDs for credential cleanup (non-fatal)', {}, cause);
    return [];
  }
}

/** From here on nothing that is still under way may write records: they would be the next person's. */
function endRecording(): void {
  setErrorRecorder(null);
  if (hasPartyServices()) getPartyServices().appEventService.dispose();
  getSyncEngine().dispose();
}

async function clearAuthenticationData(): Promise<void> {
  clearAllTokens();
  await clearAuthToken();
}

async function clearRecords(): Promise<void> {
  const database = await DatabaseManager.initialize();
  const types = database.schema.filter(
    ({ name, embedded, primaryKey }) => !embedded && primaryKey && !KEPT_TYPES.has(name),
  );
  database.write(() => {
    for (const { name } of types) database.delete(database.objects(name));
  });
  log.info(`Personal data cleared: ${types.length} schema types`);
}

/** Also what an earlier database left to upload, in its file and in memory. */
const clearPersonalData = (): Promise<void> => runAll([clearRecords, getCapturedDirtyRecords, deleteUnsent]);

async function clearSecurityCredentials(cardIds: readonly string[], deleted: Account | null): Promise<void> {
  const results = await Promise.all([
    SecureStorageService.clearDomain(SecurityDomain.ENCRYPTION, Object.values(ENCRYPTION_STORAGE_KEYS)),
    ...cardIds.flatMap((id) => CARD_CREDENTIALS.map((kind) => SecureStorageService.clearCardCredentials(id, kind))),
    ...(deleted ? [SecureStorageService.deleteCredentials(SecurityDomain.PAYMENT, `${deleted.personId}.methods`)] : []),
  ]);
  try {
    if (deleted) await passkeyService.removeAllCredentialsForAccount(deleted.accountId);
  } catch (cause) {
    log.warn('Failed to clear passkey credentials (non-fatal)', {}, cause);
  }
  const failed = results.filter(({ success }) => !success).length;
  if (failed > 0) throw new Error(`Failed to clear ${failed} credential(s)`);
}

const clearCachedData = (): Promise<void> =>
  runAll([
    () => deleteSyncCursors(SYNCED_FOR_PERSON),
    () => storageHealth.cleanup(),
    () => reduxStorage.clearAll(),
    clearAffinitySeedFlag,
    () => cacheStorage.delete(SPOT_SESSION_CACHE_KEY),
    // Otherwise they would be sent in the next person's name, when this mode never came to its end.
    () => DeferredOperationsService.clearAll(),
    ...PERSONAL_STORES.map((id) => () => openStore(id).clearAll()),
  ]);

async function clearBadge(): Promise<void> {
  if (notificationManager.isInitialized) await notificationManager.setBadgeCount(0);
  else log.warn('Notification manager not initialized — badge may persist until next login via useAppBadgeSync');
}

async function logout({ accountDeleted = false }: SignOutOptions = {}): Promise<void> {
  log.info('Starting secure logout...');
  // Both are read before they are cleared.
  const deleted = accountDeleted ? await readAccount() : null;
  const cardIds = await readCardIds();
  const steps: ReadonlyArray<readonly [name: string, step: () => unknown]> = [
    ['Recording', endRecording],
    ['Auth', clearAuthenticationData],
    ['Data', clearPersonalData],
    ['Security', () => clearSecurityCredentials(cardIds, deleted)],
    ['Cache', clearCachedData],
    ['Reception', () => openStore(MMKV_INSTANCE_IDS.RECEPTION).delete('reception-state')],
    ['Badge', clearBadge],
    // The mode before sign-in synchronises, too.
    ['Sync', () => runAll([resetSyncEngine, resetSyncOrchestrator])],
  ];
  const errors: string[] = [];
  for (const [name, step] of steps) {
    try {
      await step();
    } catch (cause) {
      log.error(`${name} cleanup failed (non-fatal)`, cause);
      errors.push(`${name} cleanup: ${cause instanceof Error ? cause.message : 'Unknown'}`);
    }
  }
  if (errors.length > 0) log.warn('Logout completed with errors', { errorCount: errors.length, errors });
  else log.info('Logout completed successfully');
}

export const LogoutService = { flush, logout };
