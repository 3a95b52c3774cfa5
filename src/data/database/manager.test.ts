import { cacheStorage } from '@/core/storage/stores';
import type { Card } from '@/data/records/cards/card';
import { databaseFiles } from '@/platform/database';
import type { DatabaseConfig } from '@/platform/database/types';
import { getRealmInstance } from './handle';
import { CURRENT_SCHEMA_VERSION, DatabaseManager, DB_PATH, REALM_CONFIG } from './manager';
import { deleteUnsent, dropUnsent, keepUnsent, markFullSyncStarted, readOutbox, readUnsent } from './unsent';
import { _resetMigrationState, getCapturedDirtyRecords } from './upgrade';

const OTHER_PATH = 'other.realm';
const MIB = 1024 * 1024;
const owner = { personId: 'p1', masterId: 'm1', createdAt: new Date(0) };
let inflate: jest.SpyInstance;

beforeEach(() => {
  inflate = jest.spyOn(databaseFiles, 'inflateAsset').mockRejectedValue(new Error('no seed'));
});
afterEach(async () => {
  jest.useRealTimers();
  DatabaseManager.reset();
  _resetMigrationState();
  await deleteUnsent();
  for (const path of [DB_PATH, OTHER_PATH]) await databaseFiles.delete(path);
  jest.restoreAllMocks();
});

/** Leaves a file of that version with a card that waits for upload and one that does not. */
async function leaveOldFile(
  schemaVersion: number,
  path = DB_PATH,
  schema = REALM_CONFIG.schema,
): Promise<DatabaseConfig> {
  const database = await DatabaseManager.initialize({ ...REALM_CONFIG, path, schemaVersion, schema });
  database.write(() => {
    database.create('Card', { ...owner, id: 'edited', displayName: 'Mine', _delta: ['displayName'] });
    database.create('Card', { ...owner, id: 'synced' });
  });
  DatabaseManager.close();
  cacheStorage.set('sync-until-Card', 5);
  return { ...REALM_CONFIG, path };
}

it('opens once for all who ask, whatever the seed does', async () => {
  expect(() => DatabaseManager.getInstance()).toThrow('Database not initialized. Call initialize() first.');
  expect(DatabaseManager.healthCheck()).toEqual({ isHealthy: false, issues: ['Database not initialized'] });
  const opening = [DatabaseManager.initialize(), DatabaseManager.initialize({ ...REALM_CONFIG, path: OTHER_PATH })];
  expect(DatabaseManager.checkIsInitialized()).toBe(true);
  const [one, other] = await Promise.all(opening);
  expect(other).toBe(one);
  expect([DatabaseManager.getInstance(), getRealmInstance()]).toEqual([one, one]);
  expect(inflate).toHaveBeenCalledTimes(1);
  expect(DatabaseManager.healthCheck()).toEqual({ isHealthy: true, issues: [], schemaVersion: CURRENT_SCHEMA_VERSION });
  expect(DatabaseManager.getStatistics().objectCounts).toMatchObject({ Card: 0, SeedSourceHash: 0 });
});

it.each([3, 1])('replaces a file of version %i and keeps what it had to upload', async (version) => {
  await leaveOldFile(version);
  const database = await DatabaseManager.initialize();
  expect(database.objects('Card')).toHaveLength(0);
  expect(DatabaseManager.upgradeOccurred).toBe(true);
  expect(cacheStorage.contains('sync-until-Card')).toBe(false);
  expect(getCapturedDirtyRecords()?.dirtyRecords).toEqual({
    Card: [expect.objectContaining({ id: 'edited', displayName: 'Mine', createdAt: '1970-01-01T00:00:00.000Z' })],
  });
  expect(getCapturedDirtyRecords()).toBeNull();
});

it('replaces a file that lacks a field of today, also when the version is the same', async () => {
  const schema = REALM_CONFIG.schema.map((one) => {
    const { number: _new, ...properties } = one.properties;
    return one.name === 'Card' ? { ...one, properties } : one;
  });
  await leaveOldFile(CURRENT_SCHEMA_VERSION, DB_PATH, schema);
  const database = await DatabaseManager.initialize();
  expect(database.objects('Card')).toHaveLength(0);
  expect([DatabaseManager.upgradeOccurred, cacheStorage.contains('sync-until-Card')]).toEqual([true, false]);
  expect(getCapturedDirtyRecords()?.dirtyRecords.Card).toMatchObject([{ id: 'edited' }]);
});

it('keeps a file of version 0 as it is', async () => {
  await leaveOldFile(0);
  const database = await DatabaseManager.initialize();
  expect(database.objects('Card')).toHaveLength(2);
  expect([DatabaseManager.upgradeOccurred, getCapturedDirtyRecords()]).toEqual([false, null]);
});

it('never mixes the seed, the cursors or the kept records with another file', async () => {
  const config = await leaveOldFile(3, OTHER_PATH);
  await DatabaseManager.initialize(config);
  expect(getCapturedDirtyRecords()?.dirtyRecords).toHaveProperty('Card');
  expect(cacheStorage.contains('sync-until-Card')).toBe(true);
  expect(await readUnsent()).toBeNull();
  expect(inflate).not.toHaveBeenCalled();
});

it('recovers from a damaged file once', async () => {
  const damaged = new TextEncoder().encode('SQLite it is not. '.repeat(1000));
  await databaseFiles.write(DB_PATH, damaged);
  cacheStorage.set('sync-until-Offer', 5);
  await DatabaseManager.initialize();
  expect(DatabaseManager.upgradeOccurred).toBe(true);
  expect(cacheStorage.contains('sync-until-Offer')).toBe(false);
  DatabaseManager.close();
  await databaseFiles.write(DB_PATH, damaged);
  await expect(DatabaseManager.initialize()).rejects.toThrow('file is not a database');
  expect([DatabaseManager.getInitializationPromise(), DatabaseManager.checkIsInitialized()]).toEqual([null, false]);
});

it.each([
  { total: 60, used: 20, compact: true },
  { total: 60, used: 40, compact: false },
  { total: 50, used: 1, compact: false },
])('compacts $used used of $total MiB: $compact', ({ total, used, compact }) => {
  expect(REALM_CONFIG.shouldCompact?.(total * MIB, used * MIB)).toBe(compact);
});

it('follows what waits for upload, and forgets none of it when it can no longer be read', async () => {
  jest.useFakeTimers();
  const waiting = async () => {
    await jest.advanceTimersByTimeAsync(1000);
    return (await readOutbox())?.dirtyRecords.Card?.map(({ id }) => id);
  };
  const database = await DatabaseManager.initialize();
  const store = (id: string, _delta: string[]) =>
    database.write(() => database.create('Card', { ...owner, id, _delta }, 'modified'));
  store('a', ['number']);
  store('b', ['number']);
  expect(await waiting()).toEqual(['a', 'b']);
  store('a', []);
  expect(await waiting()).toEqual(['b']);

  jest.spyOn(database, 'objects').mockImplementation(() => {
    throw new Error('database disk image is malformed');
  });
  store('c', []);
  expect(await waiting()).toEqual(['b']);
});

describe('kept records', () => {
  const capture = (type: string, ...records: Array<Partial<Card> & { id: string }>) => ({
    dirtyRecords: { [type]: records as Array<Record<string, unknown>> },
    personRelated: {},
  });

  it('gather the edits of two replacements, the later ones winning', async () => {
    const first = { id: 'a', displayName: 'old', number: '1', _flow: '{}', _delta: ['displayName', 'flow'] };
    await keepUnsent(capture('Card', first, { id: 'b', _delta: ['number'] }));
    await keepUnsent(capture('Card', { id: 'a', displayName: 'new', number: '2', _delta: ['displayName'] }));
    const merged = { id: 'a', displayName: 'new', number: '2', _flow: '{}', _delta: ['displayName', 'flow'] };
    expect((await readUnsent())?.dirtyRecords.Card).toEqual([merged, { id: 'b', _delta: ['number'] }]);
  });

  it('go type by type, and only then the file', async () => {
    await keepUnsent(capture('Card', { id: 'a' }));
    await keepUnsent(capture('Place', { id: 'b' }));
    await Promise.all([dropUnsent('Card'), markFullSyncStarted()]);
    expect(await readUnsent()).toMatchObject({ fullSync: false, dirtyRecords: { Place: [{ id: 'b' }] } });
    await dropUnsent('Place');
    expect(await readUnsent()).toBeNull();
  });
});
