/**
 * Signing out: what the server lacks is uploaded, then everything of the person leaves the phone.
 *
 * Each step runs whatever became of the others: one that fails must not leave the rest behind for
 * the next person.
 */
import { logger, setErrorRecorder } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { AUTH_STORAGE_KEYS, MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { getText } from '@/core/util/objects';
import { isDoneWithin } from '@/core/util/timing';
import { decodeJWT } from '@/data/auth/jwt';
import { DatabaseManager } from '@/data/database/manager';
import { readUnsent } from '@/data/database/unsent';
import { UPLOADED_TYPES } from '@/data/database/upgrade';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { clearAuthToken } from '@/remote/service';
import { getSyncEngine, resetSyncEngine, resetSyncOrchestrator } from '@/remote/sync/models/models';
import { clearAllTokens } from '@/settings/installation/pushTokens';
import {
  type Account,
  clearCachedData,
  clearPersonalData,
  clearSecurityCredentials,
  disownPhone,
  readCardIds,
} from './personalData';
import { runAll } from './services/lifetime';
import { notificationManager } from './services/pending';
import { uploadKeptRecords } from './upgrade/unsentUpload';

interface SignOutOptions {
  /** The account is gone: nothing can be uploaded, and nothing is kept for its next sign-in. */
  accountDeleted?: boolean;
}

/** In this time the server answers a synchronisation, or never. */
const PATIENCE_MS = 30_000;

const log = logger('LogoutService');

// --- what the server lacks

function countUnsent(): number {
  const database = DatabaseManager.getInstance();
  return UPLOADED_TYPES.reduce(
    (sum, type) => sum + database.objects(type).filtered('_delta.@count > 0').length,
    DeferredOperationsService.getPendingCount() + database.objects('AppEvent').length,
  );
}

/** False when the network turned out to be dead. */
async function upload(): Promise<boolean> {
  log.info('Pre-logout flush: uploading pending local changes...');
  const engine = getSyncEngine();
  const patience = new AbortController();
  const uploads = Promise.allSettled([
    uploadKeptRecords(engine.getTransport(), patience.signal),
    DeferredOperationsService.processOperations(),
    // Forced: a run under way may have collected its changes before the latest edit.
    ...[...UPLOADED_TYPES, 'AppEvent'].map((model) => engine.sync(model, { force: true })),
  ]);
  // However slow the network is, this goes on as long as anything arrives.
  let left = countUnsent();
  while (!(await isDoneWithin(PATIENCE_MS, uploads))) {
    const before = left;
    left = countUnsent();
    if (left < before) continue;
    log.warn('Pre-logout flush failed (non-fatal)', { left });
    // What still tries would go on in the next person's name.
    patience.abort();
    return false;
  }
  log.info('Pre-logout flush complete');
  return true;
}

/** A sign-out flushes when it begins and again before the phone is emptied, but waits in vain only once. */
let wasInVain = false;

async function flush({ accountDeleted = false }: SignOutOptions = {}): Promise<void> {
  if (accountDeleted || wasInVain || (countUnsent() === 0 && !(await readUnsent()))) return;
  wasInVain = !(await upload());
}

// --- what leaves the phone

async function readAccount(): Promise<Account | undefined> {
  const { data } = await SecureStorageService.getCredentials(SecurityDomain.AUTH, AUTH_STORAGE_KEYS.AUTH_TOKEN);
  const claims = decodeJWT(getText(data, 'token') ?? '');
  const [accountId, personId] = [getText(claims, 'user.accountId'), getText(claims, 'user.personId')];
  if (accountId && personId) return { accountId, personId };
  log.error('Failed to extract account ID for passkey cleanup');
  return undefined;
}

/** From here on nothing that is still under way may write records. */
const endRecording = (): Promise<void> =>
  runAll([
    () => getSyncEngine().dispose(),
    () => setErrorRecorder(null),
    () => hasPartyServices() && getPartyServices().appEventService.dispose(),
  ]);

async function clearAuthenticationData(): Promise<void> {
  clearAllTokens();
  await clearAuthToken();
}

async function clearBadge(): Promise<void> {
  try {
    if (notificationManager.isInitialized) await notificationManager.setBadgeCount(0);
    else log.warn('Notification manager not initialized — badge may persist until next login via useAppBadgeSync');
  } catch (cause) {
    log.warn('Failed to clear badge during logout', {}, cause);
  }
}

async function logout({ accountDeleted = false }: SignOutOptions = {}): Promise<void> {
  log.info('Starting secure logout...');
  // Both are read before they are cleared.
  const deleted = accountDeleted ? await readAccount() : undefined;
  const cardIds = await readCardIds();
  const steps: ReadonlyArray<readonly [name: string, subject: string, step: () => unknown]> = [
    ['Recording', 'Recording', () => runAll([disownPhone, endRecording])],
    ['Auth', 'Auth data', clearAuthenticationData],
    ['Data', 'Personal data', () => clearPersonalData()],
    ['Security', 'Security credentials', () => clearSecurityCredentials(cardIds, deleted)],
    ['Cache', 'Cache', clearCachedData],
    ['Reception', 'Reception state', () => openStore(MMKV_INSTANCE_IDS.RECEPTION).delete('reception-state')],
    ['Badge', 'Badge', clearBadge],
    // The mode before sign-in synchronises, too.
    ['Sync', 'Sync', () => runAll([resetSyncEngine, resetSyncOrchestrator])],
  ];
  const errors: string[] = [];
  for (const [name, subject, step] of steps) {
    try {
      await step();
    } catch (cause) {
      log.error(`${subject} clearing failed (non-fatal)`, cause);
      errors.push(`${name} cleanup: ${cause instanceof Error ? cause.message : 'Unknown'}`);
    }
  }
  wasInVain = false;
  if (errors.length > 0) log.warn('Logout completed with errors', { errorCount: errors.length, errors });
  else log.info('Logout completed successfully');
}

export const LogoutService = { flush, logout };
