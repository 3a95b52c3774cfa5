import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { createRewardRepositoryService } from './rewardRepository';

const usual = { personId: 'p', masterId: 'm' };
const [past, later] = [new Date(Date.now() - 1000), new Date(Date.now() + 3_600_000)];

it.each([
  { row: null, message: 'Invalid reward data' },
  { row: { masterId: 'm' }, message: 'Person ID is required' },
  { row: { personId: 'p', name: '' }, message: 'Master ID is required' },
  { row: { ...usual, name: '  ' }, message: 'Reward name must be between 1 and 100 characters' },
  { row: { ...usual, startTime: later, endTime: past }, message: 'Start time must be before end time' },
])('refuses a stamp card: $message', async ({ row, message }) => {
  await openTestDatabase();
  expect(() => createRewardRepositoryService(bus).validateRewardData(row)).toThrow(message);
});

it('tells of a card that came, is full or is over, and lets nobody change whose it is', async () => {
  await openTestDatabase();
  const rewards = createRewardRepositoryService(bus);
  const told: string[] = [];
  const events = [Events.REWARD_RECEIVED, Events.REWARD_COMPLETED, Events.REWARD_EXPIRED];
  const stops = events.map((event) => bus.on(event, () => told.push(event)));
  const { id, state, visible } = await rewards.create({ ...usual, name: 'Cups' }, { context: { source: 'sync' } });
  expect([state, visible]).toEqual(['pending', true]);
  await rewards.update(id, { levels: [{ completedAt: past }], endTime: past });
  for (const stop of stops) stop();
  expect(told).toEqual(events);
  expect(rewards.validateForUpdate(id, { personId: 'q', name: '' }).errors).toEqual([
    { field: 'personId', message: 'Cannot update immutable field: personId' },
  ]);
});

describe('stamps', () => {
  const free = (count: number, stamped = 0) => Array.from({ length: count }, (_, at) => ({ stamped: at < stamped }));
  const make = async (levels: object[], more: object = {}) => {
    await openTestDatabase();
    const rewards = createRewardRepositoryService(bus);
    const reward = await rewards.create({ ...usual, levels, ...more });
    return { rewards, reward, id: reward.id };
  };
  const row = (stamps: ReadonlyArray<{ stamped: boolean | null }> = []) =>
    stamps.map(({ stamped }) => (stamped ? 'x' : '.')).join('');

  it.each([
    { type: 'issue', quantity: 1, before: 2, after: 'xxx.', isFull: false },
    { type: 'issue', quantity: 9, before: 0, after: 'xxxx', isFull: true },
    { type: 'deduct', quantity: 2, before: 3, after: 'x...', isFull: false },
    { type: 'deduct', quantity: 9, before: 3, after: '....', isFull: false },
    { type: 'deduct', quantity: 0, before: 3, after: 'xxx.', isFull: false },
    { type: 'carryover', quantity: 1, before: 1, after: 'x...', isFull: false },
  ] as const)('$type $quantity on $before of 4 gives $after', async ({ before, after, isFull, ...transaction }) => {
    const { rewards, reward, id } = await make([
      { level: 1, stamps: free(2) },
      { level: 2, stamps: free(4, before) },
    ]);
    await rewards.processStampTransaction(id, { ...transaction, level: 2 });
    const [first, second] = reward.levels;
    expect([row(first?.stamps), row(second?.stamps), Boolean(second?.completedAt)]).toEqual(['..', after, isFull]);
  });

  it.each([
    { state: 'active', success: true },
    { state: 'cancelled', success: false },
    { state: 'active', endTime: past, success: false },
  ] as const)('are collected while the card counts: $state, $endTime', async ({ success, ...fields }) => {
    const { rewards, reward, id } = await make([{ level: 1, stamps: free(2) }], fields);
    expect(await rewards.collectStamp(id)).toMatchObject({ success });
    expect(row(reward.levels[0]?.stamps)).toBe(success ? 'x.' : '..');
  });

  it('stay collected in a level that was full once, and go to no level that there is none of', async () => {
    const { rewards, reward, id } = await make([{ level: 1, stamps: free(1) }]);
    await rewards.processStampTransaction(id, { type: 'issue', quantity: 1, level: 1 });
    await rewards.processStampTransaction(id, { type: 'deduct', quantity: 1, level: 1 });
    expect([row(reward.levels[0]?.stamps), reward.levels[0]?.completedAt]).toEqual(['.', expect.any(Date)]);
    const wrong = rewards.processStampTransaction(id, { type: 'issue', quantity: 1, level: 7 });
    await expect(wrong).rejects.toMatchObject({ code: 'reward_level_not_found' });
  });

  it('say how far a card is, which level counts and what a purchase must be like', async () => {
    const levels = [{ stamps: free(4, 2) }, { stamps: free(6), startTime: later }];
    const { rewards, reward, id } = await make(levels, { qualifiers: { issuestamps: { totalPrice: { $gte: 10 } } } });
    const progress = await rewards.calculateRewardProgress(id);
    expect(progress).toMatchObject({ currentLevel: 1, nextLevelRequirement: 2, overallProgress: 20 });
    expect(Math.round((Number(progress.estimatedCompletion) - Date.now()) / 86_400_000)).toBe(560);
    expect(reward.levels.map((level) => rewards.getLevelState(reward, level))).toEqual(['active', 'notStarted']);
    const amounts = [9, 10, undefined].map((transactionAmount) =>
      rewards.validateStampQualification(id, { transactionAmount }),
    );
    expect(await Promise.all(amounts)).toEqual([false, true, true]);
  });
});

it('finds stamp cards by whose they are, how far they are and when they count', async () => {
  await openTestDatabase();
  const rewards = createRewardRepositoryService(bus);
  const done = [{ completedAt: past }];
  const rows = [
    { id: 'full', name: 'B', cardId: 'c', levels: done, createdAt: new Date(1) },
    { id: 'over', name: 'C', cardId: 'c', endTime: past, createdAt: new Date(2) },
    { id: 'open', name: 'A', merchantId: 'shop', state: 'active', levels: [{}], createdAt: new Date(3) },
  ] as const;
  for (const row of rows) await rewards.create({ ...usual, ...row } as never);
  const ids = async (found: Promise<ReadonlyArray<{ id: string }>>) => (await found).map(({ id }) => id);
  expect(await ids(rewards.findByPersonId('p'))).toEqual(['open', 'over', 'full']);
  expect(await ids(rewards.findByMasterId('other'))).toEqual([]);
  expect(await ids(rewards.findByMerchantId('shop'))).toEqual(['open']);
  expect(await ids(rewards.findActive())).toEqual(['open']);
  expect(await ids(rewards.findCompleted('p'))).toEqual(['full']);
  expect(await ids(rewards.findExpired())).toEqual(['over']);
  expect(await rewards.countByCardId('c')).toBe(2);
  expect(await ids(rewards.findWithOptions({ cardId: '', sortBy: 'name', sortOrder: 'asc', limit: 2 }))).toEqual([
    'open',
    'full',
  ]);
  expect(await ids(rewards.findWithOptions({ isExpired: false, isCompleted: false }))).toEqual(['open']);
  await expect(rewards.findByPersonId(' ')).rejects.toThrow('Invalid person ID provided');
});
