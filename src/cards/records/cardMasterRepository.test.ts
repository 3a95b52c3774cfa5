import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Row } from '@/data/records/base/rows';
import { SecureStorageService } from '@/data/secure/secureStorage';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { givenMaster } from '../testing/records';
import {
  type CardMasterOptions,
  type CardMasterRepositoryService,
  createCardMasterRepositoryService,
} from './cardMasterRepository';

let database: Database;
let bus: OrvikEventEmitter;
let masters: CardMasterRepositoryService;

beforeEach(async () => {
  database = await openTestDatabase();
  bus = new OrvikEventEmitter();
  masters = createCardMasterRepositoryService(bus);
});

const given = (id: string, data: Row = {}) => givenMaster(database, { id, ...data });
const idsOf = (found: ReadonlyArray<{ id: string }>) => found.map(({ id }) => id);

it('finds programs by merchant, category and currency', async () => {
  given('a', { merchantId: 'shop', priority: 5, tags: { category: ['food', 'tea'] }, storedValue: { name: 'Beans' } });
  given('b', { merchantId: 'shop', priority: 1, storedValue: { name: 'Beans' } });
  expect(idsOf(await masters.findByMerchantId('shop'))).toEqual(['b', 'a']);
  expect(idsOf(masters.findByCategorySlugs(['tea', 'books']))).toEqual(['a']);
  expect(masters.findByCategorySlugs([])).toEqual([]);
  expect(idsOf(await masters.findByWallets(['a', 'b'], ['Beans'], ['b']))).toEqual(['a']);
  expect(await masters.findByWallets(['a'], [])).toEqual([]);
});

it('finds programs by what they offer, where they are and whose they are', async () => {
  const managed = { managed: true };
  const offered = { discover: { enabled: true }, features: managed };
  given('a', { priority: 1, ...offered, placeListIds: ['north', 'east'], tenant: { code: 'ours' } });
  given('b', { priority: 9, ...offered, state: 'stopped', placeListIds: ['north'], name: 'Abc' });
  given('c', { priority: 5, features: { ...managed, storedValue: true }, visible: false });
  expect(idsOf(await masters.findDiscoverable())).toEqual(['b', 'a']);
  expect(idsOf(await masters.findDiscoverable(['a', 'c', 'b']))).toEqual(['a', 'b']);
  expect(idsOf(await masters.findByPlaceListIds(['north']))).toEqual(['b', 'a']);
  expect(await masters.findByPlaceListIds()).toEqual([]);
  expect(idsOf(await masters.findVisible())).toEqual(['a']);
  expect(idsOf(await masters.findByState('stopped'))).toEqual(['b']);
  await expect(masters.findByState('paused' as 'stopped')).rejects.toMatchObject({ code: 'INVALID_CARDMASTER_STATE' });
  expect(idsOf(await masters.findByTenantCode('ours'))).toEqual(['a']);
});

it.each<[CardMasterOptions, string[]]>([
  [{}, ['b', 'c', 'a']],
  [{ sortBy: 'name', sortOrder: 'asc' }, ['c', 'b', 'a']],
  [{ offset: 1, limit: 1 }, ['c']],
  [{ merchantId: 'shop', excludeCardMasterIds: ['a'] }, ['b']],
  [{ hasStoredValue: false }, ['b']],
  [{ isManaged: true, visible: true }, ['a']],
  [{ placeListIds: ['north'] }, ['a']],
])('finds a page of programs by %j', async (options, expected) => {
  given('a', { name: 'Zen', merchantId: 'shop', features: { managed: true }, placeListIds: ['north'] });
  given('b', { name: 'Mug', merchantId: 'shop', priority: 5, features: { storedValue: false } });
  given('c', { name: 'Bar', priority: 2, visible: false, deletedAt: new Date() });
  expect(idsOf(await masters.findWithOptions(options))).toEqual(expected);
});

it.each([
  [{ name: '   ' }, 'INVALID_CARDMASTER_DATA'],
  [{ name: 'x'.repeat(129) }, 'INVALID_CARDMASTER_DATA'],
  [{ name: 'Club', priority: 1001 }, 'INVALID_CARDMASTER_PRIORITY'],
  [{ name: 'Club', state: 'paused' }, 'INVALID_CARDMASTER_STATE'],
])('refuses %j', async (data, code) => {
  await expect(masters.create(data)).rejects.toMatchObject({ code });
});

it('tells of a new state, and keeps credentials in the secure store', async () => {
  const changes = jest.fn();
  bus.on(Events.CARDMASTER_STATE_CHANGED, changes);
  const { id, state } = await masters.create({ name: 'Club', credentials: { remote: { a: 1 } } });
  expect([state, await SecureStorageService.getMerchantCredential(id, 'remote')]).toEqual(['active', { a: 1 }]);
  await masters.update(id, { state: 'active' });
  await masters.update(id, { state: 'stopped' });
  expect(changes.mock.calls).toEqual([[expect.objectContaining({ id, oldState: 'active', newState: 'stopped' })]]);
  await expect(masters.update(id, { id: 'x', name: '' })).rejects.toThrow(/immutable field: id, CardMaster name must/);
  for (const merchantId of ['', null, 7]) {
    await expect(masters.update(id, { merchantId })).rejects.toThrow('merchantId must be a non-empty string');
  }
});
