import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getValue } from '@/core/util/objects';
import { CardModel } from '@/data/records/cards/card';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { SharingRepositoryService } from './sharingRepository';

const day = (number: number): Date => new Date(Date.UTC(2026, 0, number));
const share = (id: string, number: number, more: object = {}) => ({
  ...{ id, sourceType: 'card', sourceId: 'c1', mode: 'invite', generation: 0, when: {} },
  recipient: { mobile: '+6591234567', personId: 'p2' },
  createdAt: day(number),
  ...more,
});

let database: Database;
let repository: SharingRepositoryService;
let heard: unknown[];
let stop: () => void;

beforeEach(async () => {
  database = await openTestDatabase();
  heard = [];
  stop = bus.on(Events.SHARING_CREATED, (news) => heard.push(getValue(news, 'id')));
  repository = new SharingRepositoryService(database, bus);
});

afterEach(() => stop());

/** As a row of the server brings them. */
const store = (...sharings: object[]) =>
  database.write(() => CardModel.create(database, { id: 'c1', masterId: 'm', personId: 'p1', sharings }));

it('finds what the server has told of a card, a person, a way or a number', async () => {
  store(
    share('old', 1, { when: { accepted: day(3) } }),
    share('back', 2, { mode: 'transfer', when: { cancelled: day(4) }, modifiedAt: day(9) }),
    share('new', 3, { recipient: { mobile: '+49151' }, generation: 2, deletedAt: day(5) }),
  );
  await repository.create(share('further', 4, { sourceType: 'offer', sourceId: 'o1', originId: 'c1' }));
  const ids = async (found: Promise<readonly { id: string }[]>) => (await found).map(({ id }) => id);
  expect(await ids(repository.findByOriginId('c1'))).toEqual(['further', 'new', 'back', 'old']);
  expect(await ids(repository.findByOriginId('c1', { sortOrder: 'asc', offset: 1, limit: 2 }))).toEqual([
    'back',
    'new',
  ]);
  expect(await ids(repository.findCardSharings('c1'))).toEqual(['new', 'back', 'old']);
  expect(await ids(repository.findByPersonId('p2', { mode: 'invite' }))).toEqual(['further', 'old']);
  expect(await ids(repository.findByGeneration(2))).toEqual(['new']);
  expect(await ids(repository.findByRecipientMobile('+49151'))).toEqual(['new']);
  expect(await ids(repository.findActiveShares())).toEqual(['further', 'new', 'old']);
  expect(await ids(repository.findSharingsByEntityType('offer'))).toEqual(['further']);
  expect(await repository.getSharingMetrics('p2')).toEqual({
    ...{ totalShares: 3, pendingShares: 3, acceptedShares: 1, declinedShares: 0, expiredShares: 1 },
  });
  await expect(repository.findByPersonId('')).rejects.toThrow('ID cannot be empty');
  expect(heard).toEqual(['further']);
});

it('forgets what the server no longer lists of a card', async () => {
  store(share('purged', 1), share('kept', 2));
  store(share('kept', 2));
  expect((await repository.findByOriginId('c1')).map(({ id }) => id)).toEqual(['kept']);
  // Versions before this one have taken shares from the list alone.
  database.write(() => Object.assign(database.objectForPrimaryKey('Card', 'c1') ?? {}, { sharings: [] }));
  store();
  expect(await repository.findByOriginId('c1')).toEqual([]);
});

it.each([
  { why: 'names nobody', more: { mode: '', recipient: null }, says: 'Share mode is required, Recipient is required' },
  { why: 'reaches nobody', more: { recipient: { name: 'Noor' } }, says: 'Recipient must have either personId or' },
  { why: 'went through too many hands', more: { generation: 6 }, says: 'Generation depth cannot exceed 5' },
])('refuses a share that $why', async ({ more, says }) => {
  await expect(repository.create(share('s', 1, more))).rejects.toThrow(`Validation failed: ${says}`);
  expect(database.objects('Sharing')).toHaveLength(0);
});
