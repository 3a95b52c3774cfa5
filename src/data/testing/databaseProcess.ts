/**
 * One process of the app, as far as its database goes, for tests of what outlives it.
 *
 * "edit <version>" opens a database of that schema version, stores a card that waits for upload
 * and is killed in the next line; with "rest", once the app has come to rest. "open" starts as
 * the app does and prints what it finds; DIE_AT kills it before that call of the database's
 * files, as in "delete orvik.realm".
 */
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { cacheStorage, openStore } from '@/core/storage/stores';
import { DatabaseManager, REALM_CONFIG } from '@/data/database/manager';
import { SEED_VERSION } from '@/data/database/seed';
import { readOutbox } from '@/data/database/unsent';
import { getCapturedDirtyRecords } from '@/data/database/upgrade';
import type { Card } from '@/data/records/cards/card';
import type { SeedSourceHash } from '@/data/records/device/seedSourceHash';
import { databaseFiles } from '@/platform/database';

const CURSOR = 'sync-until-Card';

export interface FoundDatabase {
  upgradeOccurred: boolean;
  hasCursor: boolean;
  /** Types whose shipped records are in the database, all of them. */
  shipped: string[];
  /** Names of the cards in the database. */
  cards: Array<string | null>;
  /** Names of the cards that a deleted database left to upload. */
  kept: unknown[];
}

const die = () => process.kill(process.pid, 'SIGKILL');

function dieAt(moment: string): void {
  const [call, file] = moment.split(' ');
  for (const name of ['write', 'delete', 'inflateAsset'] as const) {
    const work = databaseFiles[name] as (...values: unknown[]) => Promise<void>;
    const guarded = async (...values: unknown[]) => {
      if (name === call && values.includes(file)) die();
      return work(...values);
    };
    Object.assign(databaseFiles, { [name]: guarded });
  }
}

async function edit(schemaVersion: number, rests: boolean): Promise<void> {
  // An older app had its own seed; today's would be of today's version.
  openStore(MMKV_INSTANCE_IDS.VERSION).set('cardmaster.seed.version', SEED_VERSION);
  const database = await DatabaseManager.initialize({ ...REALM_CONFIG, schemaVersion });
  cacheStorage.set(CURSOR, 1);
  const card = { personId: 'p', masterId: 'm', createdAt: new Date(), displayName: 'Edited', _delta: ['displayName'] };
  database.write(() => database.create('Card', card));
  while (rests && !(await readOutbox())) await new Promise((resolve) => setTimeout(resolve, 20));
  die();
}

async function open(): Promise<FoundDatabase> {
  const database = await DatabaseManager.initialize();
  const seeds = database.objects<SeedSourceHash>('SeedSourceHash');
  return {
    upgradeOccurred: DatabaseManager.upgradeOccurred,
    hasCursor: cacheStorage.contains(CURSOR),
    shipped: seeds
      .filter(({ model, rowCount }) => rowCount > 0 && database.objects(model).length === rowCount)
      .map(({ model }) => model),
    cards: database.objects<Card>('Card').map(({ displayName }) => displayName),
    kept: (getCapturedDirtyRecords()?.dirtyRecords.Card ?? []).map(({ displayName }) => displayName),
  };
}

const [task, version, rest] = process.argv.slice(2);
if (process.env.DIE_AT) dieAt(process.env.DIE_AT);
const running = task === 'edit' ? edit(Number(version), rest === 'rest') : open();
void running.then((found) => process.stdout.write(JSON.stringify(found), () => process.exit()));
