import { globalEventEmitter } from '@/core/events/bus';
import { deleteSyncCursors } from '@/data/database/syncCursors';
import { SettingsModel } from '@/data/records/device/settings';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { standIns } from '@/platform/standIns';
import type { RequestLocation } from '@/remote/api/request/headers';
import { createRemoteService, type RemoteService, setRemoteService } from '@/remote/service';
import { createSettingsService, type SettingsService } from '@/settings/service/settingsService';
import { type Backend, type BackendOptions, startBackend } from '../../../tools/backend/server';

export interface TestRemote {
  backend: Backend;
  database: Database;
  settings: SettingsService;
  service: RemoteService;
  /** Calls go out as this person's from now on. */
  signIn(personId: string): Promise<void>;
}

interface TestRemoteOptions extends Pick<BackendOptions, 'world' | 'handlers'> {
  /** Hosts after the backend's own address, or in its place. */
  hosts?: (url: string) => string[];
  location?: RequestLocation;
}

const cleanups: Array<() => unknown> = [];

/**
 * An empty database, synchronised with nobody yet, and a registered remote service that talks to a backend of
 * its own; all end with the test.
 */
export async function startTestRemote({
  hosts,
  location,
  ...backendOptions
}: TestRemoteOptions = {}): Promise<TestRemote> {
  const backend = await startBackend(backendOptions);
  const database = await openTestDatabase();
  deleteSyncCursors();
  const [orvik, ...orvikFallbacks] = hosts?.(backend.url) ?? [backend.url];
  database.write(() => {
    SettingsModel.create(database, { kind: 'APIs', data: { host: { orvik, orvikFallbacks } } });
  });
  const settings = createSettingsService(globalEventEmitter);
  await settings.init();
  const service = await createRemoteService(settings, location);
  setRemoteService(service);
  cleanups.push(
    () => service.dispose(),
    () => settings.dispose(),
    () => backend.close(),
  );
  return {
    backend,
    database,
    settings,
    service,
    signIn: (personId) => service.setAuthToken(backend.signIn(personId)),
  };
}

afterEach(async () => {
  for (const end of cleanups.splice(0)) await end();
  standIns.reset();
});
