/**
 * The database that ships with the app, so that the first start shows something before the first
 * synchronisation. It is laid in place only where no database is: an installation with data of
 * its own merely notes the version.
 */
import { logger } from '@/core/log/logger';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { databaseFiles } from '@/platform/database';
import { CURRENT_SCHEMA_VERSION, DB_PATH } from './databaseFile';

const SEED_FILE = 'orvik-seed.realmgz';
/** What the marker holds once a seed is in place: the schema version that it was built for, and a mark of its own. */
export const SEED_VERSION = `${CURRENT_SCHEMA_VERSION}-8a017c05`;

const MARKER_KEY = 'cardmaster.seed.version';
/** The marker while the seed is being inflated. */
const PENDING = 'pending';
/** A smaller file beside the marker "pending" is what a cut-short attempt left behind. */
const EMPTY_SHELL_BYTES = 512 * 1024;

const log = logger('DatabaseSeed');

const markers = () => openStore(MMKV_INSTANCE_IDS.VERSION);

async function isEmptyShell(): Promise<boolean> {
  try {
    return (await databaseFiles.size(DB_PATH)) < EMPTY_SHELL_BYTES;
  } catch (cause) {
    log.warn('Could not stat DB file — assuming non-empty', {}, cause);
    return false;
  }
}

/** Whether the file in place is somebody's data, which the seed must not replace. */
async function hasRealDatabase(marker: string | undefined): Promise<boolean> {
  if (!(await databaseFiles.exists(DB_PATH))) return false;
  if (marker !== PENDING || !(await isEmptyShell())) return true;
  log.info('DB present but appears empty after previous failed apply — retrying hydration');
  return false;
}

/** With `force`, over whatever is there. Call only while the database is closed. */
export async function applyBundledSeedIfNeeded({ force = false }: { force?: boolean } = {}): Promise<void> {
  if (!databaseFiles.canInflateAssets) {
    log.warn('SeedDecompressor native module unavailable — skipping');
    return;
  }
  const marker = markers().getString(MARKER_KEY);
  if (!force) {
    if (marker === SEED_VERSION) return;
    if (await hasRealDatabase(marker)) {
      markers().set(MARKER_KEY, SEED_VERSION);
      log.info('Existing DB present — marking seed as applied without decompress');
      return;
    }
  }
  markers().set(MARKER_KEY, PENDING);
  const startedAt = Date.now();
  try {
    await databaseFiles.inflateAsset(SEED_FILE, DB_PATH);
  } catch (cause) {
    log.error('Seed hydration failed — sync will recover', cause);
    throw cause;
  }
  markers().set(MARKER_KEY, SEED_VERSION);
  log.info(`Seed hydration complete in ${Date.now() - startedAt}ms (version: ${SEED_VERSION})`);
}

/** The next apply treats the seed as never applied. */
export function resetSeedState(): void {
  markers().delete(MARKER_KEY);
}
