/**
 * Signing out: what the server lacks is uploaded, then everything of the person leaves the phone.
 *
 * Each step runs whatever became of the others: one that fails must not leave the rest behind for
 * the next person.
 */
import { logger, setErrorRecorder } from '@/core/log/logger';
import { getPartyServices, hasPartyServices } from '@/core/services';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { isDoneWithin } from '@/core/util/timing';
import { readAccount } from '@/data/auth/authState';
import { DatabaseManager } from '@/data/database/manager';
import { readUnsent } from '@/data/database/unsent';
import { UPLOADED_TYPES } from '@/data/database/upgrade';
import { DEFERRED_OPERATIONS } from '@/remote/deferred/operations';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { call, clearAuthToken, getRemoteService } from '@/remote/service';
import { getSyncEngine, resetSyncEngine, resetSyncOrchestrator } from '@/remote/sync/models/models';
import { clearAllTokens } from '@/settings/installation/pushTokens';
import { askedSignOut, type SignOutRequest } from './askedSignOut';
import { startRemoteCalls } from './background/tasks';
import { clearCachedData, clearPersonalData, clearSecurityCredentials, disownPhone, readCardIds } from './personalData';
import { runAll } from './services/lifetime';
import { uploadKeptRecords } from './upgrade/unsentUpload';

/** How long a server may leave the person waiting, by what would be lost. */
const PATIENCE_MS = { edits: 10_000, nothingOfTheirs: 3000 };

const log = logger('LogoutService');

// --- what the server lacks

/** Sent, and nobody has heard yet whether they stand. After the sign-out nobody could ask. */
const openOrders = () => (hasPartyServices() ? getPartyServices().openOrders : undefined);

/**
 * What is still open is ended, or its bag would be paid twice; what the bank has said yes to stands. An order that
 * stands empties its bag, which the server has to know, too.
 */
async function settleOrders(signal: AbortSignal): Promise<void> {
  const orders = openOrders();
  if (!orders?.count) return;
  await orders.settleAll({ patienceMs: PATIENCE_MS.nothingOfTheirs, isWanted: true });
  if (!signal.aborted) await getSyncEngine().sync('WidgetData', { force: true });
}

/** What the person did and the server lacks: edits, put-off work, orders, and what an earlier database has left. */
async function countEdits(): Promise<number> {
  const database = DatabaseManager.getInstance();
  const kept = Object.keys((await readUnsent())?.dirtyRecords ?? {}).length;
  return UPLOADED_TYPES.reduce(
    (sum, type) => sum + database.objects(type).filtered('_delta.@count > 0').length,
    DeferredOperationsService.getPendingCount() + (openOrders()?.count ?? 0) + kept,
  );
}

/** Put-off work that only reports something. */
const REPORTS: ReadonlySet<string> = new Set([
  DEFERRED_OPERATIONS.TOKEN_SYNC,
  DEFERRED_OPERATIONS.PERMISSION_SYNC,
  DEFERRED_OPERATIONS.CAPABILITY_SYNC,
  DEFERRED_OPERATIONS.SYNC_REFETCH_ITEM,
  DEFERRED_OPERATIONS.CARDS_NOTIFIED,
  DEFERRED_OPERATIONS.OFFERS_NOTIFIED,
  DEFERRED_OPERATIONS.REWARD_NOTIFY_STAMPS,
]);

/** Without what nobody would miss. */
async function countLosses(): Promise<number> {
  const reports = DeferredOperationsService.getPendingOperations().filter(({ operation }) => REPORTS.has(operation));
  return (await countEdits()) - reports.length;
}

/** False when the server turned out to be out of reach. */
async function upload(edits: number): Promise<boolean> {
  log.info('Pre-logout flush: uploading pending local changes...');
  // It may have recovered, and there is no later.
  getRemoteService().resetCircuitBreaker();
  const engine = getSyncEngine();
  const patience = new AbortController();
  const uploads = Promise.allSettled([
    uploadKeptRecords(engine.getTransport(), patience.signal),
    DeferredOperationsService.forceProcess(),
    settleOrders(patience.signal),
    // Forced: a run under way may have collected its changes before the latest edit.
    ...[...UPLOADED_TYPES, 'AppEvent'].map((model) => engine.sync(model, { force: true })),
  ]);
  // However slow the network is, this goes on as long as edits arrive.
  let left = edits;
  while (!(await isDoneWithin(left > 0 ? PATIENCE_MS.edits : PATIENCE_MS.nothingOfTheirs, uploads))) {
    const before = left;
    left = await countEdits();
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

async function sendUnsent(): Promise<number> {
  const losses = await countLosses();
  if (losses === 0) return 0;
  await upload(losses);
  return countLosses();
}

async function flush(request: SignOutRequest = {}): Promise<void> {
  askedSignOut.note(request);
  wasInVain ||= request.leavesUnsent === true;
  if (request.accountDeleted || wasInVain) return;
  // Nothing runs yet when a start finishes what an earlier one has left.
  const database = await DatabaseManager.initialize();
  await startRemoteCalls();
  const edits = await countEdits();
  if (edits === 0 && database.objects('AppEvent').length === 0) return;
  wasInVain = !(await upload(edits));
}

/** Nobody waits for a server that has just left them waiting: it ends the session by itself some day. */
async function endSession(): Promise<void> {
  if (wasInVain) return;
  const patience = new AbortController();
  const told = call('Accounts', 'logout', {}, { retry: false, signal: patience.signal });
  if (!(await isDoneWithin(PATIENCE_MS.nothingOfTheirs, told))) patience.abort();
}

// --- what leaves the phone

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

async function logout({ accountDeleted = false }: SignOutRequest = {}): Promise<void> {
  log.info('Starting secure logout...');
  // Both are read before they are cleared.
  const deleted = accountDeleted ? await readAccount() : undefined;
  if (accountDeleted && !deleted) log.error('Failed to extract account ID for passkey cleanup');
  const cardIds = await readCardIds();
  const steps: ReadonlyArray<readonly [name: string, subject: string, step: () => unknown]> = [
    ['Recording', 'Recording', () => runAll([disownPhone, endRecording])],
    ['Auth', 'Auth data', clearAuthenticationData],
    ['Data', 'Personal data', () => clearPersonalData()],
    ['Security', 'Security credentials', () => clearSecurityCredentials(cardIds, deleted)],
    ['Cache', 'Cache', clearCachedData],
    ['Reception', 'Reception state', () => openStore(MMKV_INSTANCE_IDS.RECEPTION).delete('reception-state')],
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

export const LogoutService = { sendUnsent, flush, endSession, logout };
