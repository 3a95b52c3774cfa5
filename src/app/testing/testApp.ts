import { cacheStorage } from '@/core/storage/stores';
import { DatabaseManager } from '@/data/database/manager';
import { deleteUnsent } from '@/data/database/unsent';
import { SettingsModel } from '@/data/records/device/settings';
import { SecureStorageService, SecurityDomain } from '@/data/secure/secureStorage';
import { databaseFiles } from '@/platform/database';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import { resetSyncEngine, resetSyncOrchestrator } from '@/remote/sync/models/models';
import { type Backend, type BackendOptions, startBackend } from '../../../tools/backend/server';
import { worldId } from '../../../tools/backend/world/ids';
import { type PersonKey, personId } from '../../../tools/backend/world/people';
import { claimPhone } from '../personalData';

export interface TestApp {
  backend: Backend;
  database: Database;
  /** Leaves the sign-in on the phone, as onboarding does. */
  signIn(person: PersonKey): Promise<void>;
}

const cleanups: Array<() => unknown> = [];

/** A phone on which the app is installed but has not started, and a backend for it; both end with the test. */
export async function startTestApp(options: Pick<BackendOptions, 'handlers'> = {}): Promise<TestApp> {
  const backend = await startBackend(options);
  // No seed: its card masters would hide what synchronisation brings.
  jest.spyOn(databaseFiles, 'inflateAsset').mockRejectedValue(new Error('no seed'));
  const database = await DatabaseManager.initialize();
  const hosts = { id: worldId('settings', 'APIs'), kind: 'APIs', data: { host: { orvik: backend.url } } };
  database.write(() => SettingsModel.create(database, hosts));
  // The server's own settings replace these, so they name it, too.
  backend.records.put({ ...hosts, _model: 'settings' }, null);
  cleanups.push(() => backend.close());
  return {
    backend,
    database,
    async signIn(person) {
      const token = backend.signIn(personId(person));
      await claimPhone(personId(person));
      await SecureStorageService.storeCredentials(SecurityDomain.AUTH, 'auth-token', { token });
      await SecureStorageService.setOnboarded(true);
    },
  };
}

afterEach(async () => {
  resetSyncOrchestrator();
  resetSyncEngine();
  for (const end of cleanups.splice(0)) await end();
  DatabaseManager.reset();
  cacheStorage.clearAll();
  await databaseFiles.delete('orvik.realm');
  await deleteUnsent();
  await SecureStorageService.clearDomain(SecurityDomain.AUTH, ['auth-token', 'onboarded']);
  standIns.reset();
  jest.restoreAllMocks();
});
