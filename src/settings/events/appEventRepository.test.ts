import { OrvikEventEmitter } from '@/core/events/bus';
import { getSyncConfig } from '@/core/settings/baseSettings';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { type AppEventRepositoryService, createAppEventRepositoryService } from './appEventRepository';

let database: Database;
let repository: AppEventRepositoryService;

beforeEach(async () => {
  database = await openTestDatabase();
  repository = createAppEventRepositoryService(new OrvikEventEmitter());
});

const at = (second: number) => new Date(second * 1000);
const store = (events: ReadonlyArray<object>) =>
  database.write(() => {
    for (const event of events) {
      database.create('AppEvent', { object: 'card', action: 'opened', _data: '{}', createdAt: at(0), ...event });
    }
  });
const seconds = (events: ReadonlyArray<{ occurredAt: Date }>) => events.map(({ occurredAt }) => +occurredAt / 1000);

describe('finding', () => {
  beforeEach(() =>
    store([
      { occurredAt: at(2), action: 'closed' },
      { occurredAt: at(1), _location: '{"lat":1}' },
      { occurredAt: at(3), object: 'offer' },
    ]),
  );

  it.each([
    { options: {}, found: [3, 2, 1] },
    { options: { object: 'card', sortOrder: 'asc' }, found: [1, 2] },
    { options: { action: 'opened' }, found: [3, 1] },
    { options: { startDate: at(2), endDate: at(2) }, found: [2] },
    { options: { hasLocation: true }, found: [1] },
    { options: { hasLocation: false, offset: 1, limit: 5 }, found: [2] },
  ])('answers $found for $options', async ({ options, found }) => {
    expect(seconds(await repository.findWithOptions(options))).toEqual(found);
  });

  it('looks up single facts newest first, and what is to upload oldest first', async () => {
    expect(seconds(await repository.findByObject('card'))).toEqual([2, 1]);
    expect(seconds(await repository.findByAction('opened'))).toEqual([3, 1]);
    expect(seconds(await repository.findByObjectAndAction('card', 'opened'))).toEqual([1]);
    expect(seconds(await repository.findByDateRange(at(2), at(2)))).toEqual([2]);
    expect(seconds(await repository.findRecent(2))).toEqual([3, 2]);
    expect(seconds(await repository.findAllForSync(2))).toEqual([1, 2]);
    expect(await repository.findAllForSync()).toHaveLength(3);
  });

  it('removes what is older than a date', async () => {
    expect(await repository.deleteOlderThan(at(3))).toBe(2);
    expect(seconds(await repository.findRecent())).toEqual([3]);
  });
});

it.each([
  { ask: () => repository.findByObject('   '), message: 'Invalid object' },
  { ask: () => repository.findByObject('o'.repeat(101)), message: 'Object must be between 1 and 100 characters' },
  { ask: () => repository.findByAction(''), message: 'Invalid action' },
  { ask: () => repository.findByDateRange(at(2), at(1)), message: 'Start date must be before end date' },
  { ask: () => repository.findByDateRange(at(2), new Date(Number.NaN)), message: 'Invalid end date' },
  { ask: () => repository.deleteOlderThan(new Date(Number.NaN)), message: 'Invalid date provided' },
])('refuses: $message', async ({ ask, message }) => {
  await expect(ask()).rejects.toMatchObject({ name: 'AppEventError', message });
});

it('refuses a record without a name', async () => {
  const created = repository.create({ object: '  ', action: 'a'.repeat(101) });
  await expect(created).rejects.toThrow('Invalid object, Action must be between 1 and 100 characters');
});

it('forgets its oldest records when it is full', async () => {
  store(Array.from({ length: 1000 }, (_, index) => ({ occurredAt: at(index) })));
  const { data, occurredAt } = await repository.create({ object: 'card', action: 'opened', data: { id: 'c' } });
  expect(data).toEqual({ id: 'c' });
  expect(occurredAt).toBeInstanceOf(Date);
  const { batchLimit } = getSyncConfig();
  expect(await repository.count()).toBe(1001 - batchLimit);
  expect(seconds(await repository.findAllForSync(1))).toEqual([batchLimit]);
});
