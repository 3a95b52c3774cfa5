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
