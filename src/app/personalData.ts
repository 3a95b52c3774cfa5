/**
 * What the phone holds of a person, and how it leaves. What everybody gets (card masters,
 * merchants, settings) stays.
 *
 * Signing out is not the only end of a person's time here: the process can die in the middle of
 * it, a sign-in can lapse, and something that still ran can write once more. So the phone
 * remembers whose it is, and is emptied before anybody else's sign-in counts.
 */
import { removeAllCredentialsForAccount } from '@/account/passkeys/mappings';
import { logger } from '@/core/log/logger';
import { ENCRYPTION_STORAGE_KEYS, PERSONAL_STORE_IDS } from '@/core/storage/catalogue';
import { storageHealth } from '@/core/storage/health';
import { cacheStorage, openStore } from '@/core/storage/stores';
import type { Account } from '@/data/auth/authState';
import { phoneOwner } from '@/data/auth/phoneOwner';
import { DatabaseManager } from '@/data/database/manager';
import { deleteSyncCursors } from '@/data/database/syncCursors';
import { deleteUnsent } from '@/data/database/unsent';
import { getCapturedDirtyRecords } from '@/data/database/upgrade';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { resetState as resetHolds } from '@/data/store/slices/dnd';
import { resetState as resetOfferView } from '@/data/store/slices/offerUI';
import { resetState as resetPersonView } from '@/data/store/slices/personUI';
import { store } from '@/data/store/store';
import { SPOT_SESSION_CACHE_KEY } from '@/location/spots/sessionStore';
import { webData } from '@/platform/webData';
import { profileDraft } from '@/reception/profile/profileDraft';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { clearDownloads } from '@/remote/transfer/fileOperations';
import { clearAffinitySeedFlag } from '@/settings/contexts/contextDetection';
import { clearAllTokens } from '@/settings/installation/pushTokens';
import { tellAreas } from './party/areas/begin';
import { runAll } from './services/lifetime';

/** Everybody's records. All others are the person's. */
const KEPT_TYPES: ReadonlySet<string> = new Set(['CardMaster', 'Widget', 'Merchant', 'Settings', 'SeedSourceHash']);
const CARD_CREDENTIALS = ['api', 'remote', 'payments', 'widgets', 'shop'];
const NOBODY = 'nobody';

const log = logger('LogoutService');

/** To be read before the cards go. The first ones of a newcomer can have come with the answer to the sign-in. */
export async function readCardIds(newcomer = NOBODY): Promise<string[]> {
  try {
    const database = await DatabaseManager.initialize();
    return database
      .objects<{ id: string }>('Card')
      .filtered('personId != $0', newcomer)
      .map(({ id }) => id);
  } catch (cause) {
    log.warn('Failed to collect IDs for credential cleanup (non-fatal)', {}, cause);
    return [];
  }
}

async function clearRecords(newcomer: string): Promise<void> {
  const database = await DatabaseManager.initialize();
  const types = database.schema.filter(
    ({ name, embedded, primaryKey }) => !embedded && primaryKey && !KEPT_TYPES.has(name),
  );
  let count = 0;
  database.write(() => {
    for (const { name, properties } of types) {
      const holder = name === 'Person' ? 'id' : 'personId';
      const all = database.objects(name);
      const leaving = holder in properties ? all.filtered(`${holder} != $0`, newcomer) : all;
      count += leaving.length;
      database.delete(leaving);
    }
  });
  await database.flushed();
  log.info(`Personal data cleared: ${count} records deleted across ${types.length} schema types`);
}

/** Also what an earlier database left to upload, in its file and in memory. */
export const clearPersonalData = (newcomer = NOBODY): Promise<void> =>
  runAll([() => clearRecords(newcomer), getCapturedDirtyRecords, deleteUnsent]);

/** Passkeys and payment methods go only with a deleted account; others find them at their next sign-in. */
export async function clearSecurityCredentials(cardIds: readonly string[], deleted?: Account): Promise<void> {
  const results = await Promise.all([
    SecureStorageService.clearDomain(SecurityDomain.ENCRYPTION, Object.values(ENCRYPTION_STORAGE_KEYS)),
    ...cardIds.flatMap((id) => CARD_CREDENTIALS.map((kind) => SecureStorageService.clearCardCredentials(id, kind))),
    ...(deleted ? [SecureStorageService.deleteCredentials(SecurityDomain.PAYMENT, `${deleted.personId}.methods`)] : []),
  ]);
  try {
    if (deleted) await removeAllCredentialsForAccount(deleted.accountId);
  } catch (cause) {
    log.warn('Failed to clear passkey credentials (non-fatal)', {}, cause);
  }
  const failed = results.filter(({ success }) => !success).length;
  if (failed > 0) throw new Error(`Failed to clear ${failed} credential(s)`);
}

export const clearCachedData = (): Promise<void> =>
  runAll([
    () => deleteSyncCursors(KEPT_TYPES),
    () => storageHealth.cleanup(),
    // The store outlives the mode, and knows what the person had selected.
    ...[resetHolds, resetOfferView, resetPersonView].map((reset) => () => store.dispatch(reset())),
    clearAffinitySeedFlag,
    () => cacheStorage.delete(SPOT_SESSION_CACHE_KEY),
    profileDraft.forget,
    // Otherwise they would be sent in the next person's name, when this mode never came to its end.
    () => DeferredOperationsService.clearAll(),
    // Otherwise the next person is signed in as this one at the brands' sites.
    () => webData.clear(),
    clearDownloads,
    ...PERSONAL_STORE_IDS.map((id) => () => openStore(id).clearAll()),
    () => tellAreas((area) => area.forget?.()),
  ]);

/** The person is about to leave: whoever signs in next gets an empty phone, however far the leaving comes. */
export const disownPhone = (): void => phoneOwner.note(NOBODY);

/** Call before anything is read or sent in the name of a sign-in. */
export async function claimPhone(personId: string): Promise<void> {
  const owner = phoneOwner.read();
  if (owner === personId) return;
  if (owner !== undefined) {
    const cardIds = await readCardIds(personId);
    await runAll([
      clearAllTokens,
      () => clearPersonalData(personId),
      () => clearSecurityCredentials(cardIds),
      clearCachedData,
    ]);
  }
  phoneOwner.note(personId);
}
