import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { databaseFiles } from '@/platform/database';
import { DB_PATH } from './databaseFile';
import { applyBundledSeedIfNeeded, resetSeedState, SEED_VERSION } from './seed';

const store = openStore(MMKV_INSTANCE_IDS.VERSION);
const marker = () => store.getString('cardmaster.seed.version');
const SHELL_LIMIT = 512 * 1024;
let inflate: jest.SpyInstance;

beforeEach(async () => {
  inflate = jest.spyOn(databaseFiles, 'inflateAsset').mockResolvedValue();
  await databaseFiles.delete(DB_PATH);
  resetSeedState();
});
afterEach(() => jest.restoreAllMocks());

it.each([
  { why: 'nothing is there', before: null, bytes: null, force: false, inflated: 1 },
  { why: 'it was applied, even without a file', before: SEED_VERSION, bytes: null, force: false, inflated: 0 },
  { why: 'a database of another origin is there', before: null, bytes: 10, force: false, inflated: 0 },
  { why: 'an older seed grew into a database', before: '3-00000000', bytes: 10, force: false, inflated: 0 },
  { why: 'an attempt was cut short', before: 'pending', bytes: SHELL_LIMIT - 1, force: false, inflated: 1 },
  { why: 'a real database was left pending', before: 'pending', bytes: SHELL_LIMIT, force: false, inflated: 0 },
  { why: 'the caller insists', before: SEED_VERSION, bytes: 10, force: true, inflated: 1 },
])('inflates $inflated times when $why', async ({ before, bytes, force, inflated }) => {
  if (before) store.set('cardmaster.seed.version', before);
  if (bytes) await databaseFiles.write(DB_PATH, new Uint8Array(bytes));
  await applyBundledSeedIfNeeded({ force });
  expect(inflate).toHaveBeenCalledTimes(inflated);
  expect(marker()).toBe(SEED_VERSION);
});

it('leaves everything as it is in a build that cannot inflate', async () => {
  jest.replaceProperty(databaseFiles, 'canInflateAssets', false);
  await applyBundledSeedIfNeeded({ force: true });
  expect([inflate.mock.calls, marker()]).toEqual([[], undefined]);
});

it('remembers an attempt that failed', async () => {
  inflate.mockRejectedValue(new Error('cut short'));
  await expect(applyBundledSeedIfNeeded()).rejects.toThrow('cut short');
  expect(marker()).toBe('pending');
});
