import { AppError } from '@/core/errors/appError';
import { type EventBus, OrvikEventEmitter } from '@/core/events/bus';
import { BaseModel } from '@/data/records/base/baseModel';
import { newId, recordSchema } from '@/data/records/base/schema';
import { type Card, CardModel } from '@/data/records/cards/card';
import { type Offer, OfferModel } from '@/data/records/offers/offer';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database, Results, Stored } from '@/platform/database/types';
import { RepositoryPerformanceMetrics } from './metrics';
import {
  type ModelOf,
  ModelRepository,
  type RepositoryRecord,
  type ValidationResult,
  type Values,
} from './modelRepository';
import { operationHistory } from './operationHistory';

class Repository<T extends RepositoryRecord> extends ModelRepository<T> {
  constructor(database: Database, model: ModelOf<T>, bus: EventBus) {
    super(database, model, `${model.className}TestRepository`, bus);
  }
  protected getCreateEventType(): string {
    return 'created';
  }
  protected getUpdateEventType(): string {
    return 'updated';
  }
  protected getDeleteEventType(): string {
    return 'deleted';
  }
  protected override buildEventContext(record: T): Values {
    return { owner: Reflect.get(record, 'personId') };
  }
  matching(stringFilters: Values): Stored<T>[] {
    return [...this.applyFilters(this.records(), { stringFilters })];
  }
}

class CardRepository extends Repository<Card> {
  protected override validateForCreate({ number }: Values): ValidationResult {
    const errors = number === 'bad' ? [{ message: 'Bad number' }, { message: 'Bad card' }] : [];
    return { isValid: errors.length === 0, errors, warnings: [] };
  }
}

const owner = { personId: 'p1', masterId: 'm1' };
const DAY = 86_400_000;
let database: Database;
let cards: CardRepository;
let events: Array<{ name: string } & Values>;

beforeEach(async () => {
  database = await openTestDatabase();
  const bus = new OrvikEventEmitter();
  cards = new CardRepository(database, CardModel, bus);
  events = [];
  for (const name of ['created', 'updated', 'deleted']) {
    bus.on(name, (data: Values) => events.push({ name, ...data }));
  }
});

async function threeCards(): Promise<void> {
  for (const [index, id] of ['a', 'b', 'c'].entries()) {
    const times = { createdAt: new Date((index + 1) * DAY), modifiedAt: new Date((9 - index) * DAY) };
    await cards.create({ ...owner, ...times, id, displayName: `Card ${id}` });
  }
}
const idsOf = (records: readonly RepositoryRecord[]) => records.map(({ id }) => id).join('');

it('refuses to serve a type that the database does not have', () => {
  class NothingModel extends BaseModel {
    static override readonly schema = recordSchema('Nothing', { id: newId });
  }
  expect(() => new Repository(database, NothingModel, new OrvikEventEmitter())).toThrow("'Nothing'");
});

describe('reading', () => {
  beforeEach(threeCards);

  it.each([
    { options: {}, ids: 'abc' },
    { options: { sortBy: 'createdAt', sortOrder: 'desc' }, ids: 'cba' },
    { options: { offset: 5 }, ids: '' },
    { options: { limit: 0 }, ids: 'abc' },
    { options: { offset: -2, limit: 2 }, ids: 'ab' },
    { options: { offset: 1 }, ids: 'bc' },
    { options: { offset: 1, limit: 1, sortBy: 'createdAt', sortOrder: 'desc' }, ids: 'b' },
  ])('finds "$ids" with $options', async ({ options, ids }) => {
    expect(idsOf(await cards.find(options))).toBe(ids);
  });

  it('hides deleted records from all but those who ask', async () => {
    await cards.delete('b');
    expect(await cards.findById('b')).toBeNull();
    expect((await cards.findById('b', { includeSoftDeleted: true }))?.id).toBe('b');
    expect(await cards.exists('b')).toBe(false);
    expect([await cards.count(), await cards.count({ includeSoftDeleted: true })]).toEqual([2, 3]);
    expect(idsOf(await cards.findByIds(['c', 'b', 'x', 'a']))).toBe('ac');
    expect(idsOf(await cards.findWithOptions())).toBe('abc');
    expect(idsOf(await cards.findWhere('displayName CONTAINS $0', 'Card'))).toBe('ac');
    expect(idsOf(await cards.findPendingSync())).toBe('bac');
  });

  it('lets no name from outside into a query', async () => {
    await expect(cards.find({ sortBy: 'x) OR (1' })).rejects.toMatchObject({ code: 'repository_operation_failed' });
    expect(() => cards.matching({ 'id == "a" OR id': 'b' })).toThrow('no field of Card');
    expect(idsOf(cards.matching({ displayName: 'CARD', number: null }))).toBe('abc');
  });

  it.each([
    { id: null, message: 'ID cannot be null or undefined' },
    { id: '  ', message: 'ID cannot be empty' },
  ])('refuses the id $id', async ({ id, message }) => {
    const failure = { code: 'repository_validation_error', message };
    await expect(cards.findById(id as string)).rejects.toMatchObject(failure);
    await expect(cards.update(id as string, {})).rejects.toMatchObject(failure);
  });
});

describe('creating', () => {
  it('stores a record with an id of its own, noting what was given', async () => {
    const card = await cards.create({ ...owner, options: { hideBalance: true }, _upload: true });
    expect(card.id).toMatch(/^[0-9a-f]{24}$/);
    expect(card.options).toEqual({ hideBalance: true });
    expect([...card._delta]).toEqual(['personId', 'masterId', 'options']);
    expect(events).toEqual([
      { name: 'created', id: card.id, data: card, owner: 'p1', context: { owner: 'p1' }, source: 'realm' },
    ]);
  });

  it('replaces the given fields of a stored record, and forgets none of its earlier changes', async () => {
    await cards.create({ ...owner, id: 'a', number: '1', displayName: 'First' });
    const card = await cards.create({ ...owner, id: 'a', displayName: 'Second' });
    expect(card).toMatchObject({ number: '1', displayName: 'Second' });
    expect([...card._delta]).toEqual(['personId', 'masterId', 'number', 'displayName']);
  });

  it('writes nothing that is not valid', async () => {
    const failure = { code: 'repository_operation_failed', message: 'Validation failed: Bad number, Bad card' };
    await expect(cards.create({ ...owner, number: 'bad' })).rejects.toMatchObject(failure);
    await expect(cards.createMany([owner, { ...owner, number: 'bad' }])).rejects.toThrow('for entity: Bad number');
    expect(await cards.count()).toBe(0);
  });

  it('writes nothing that its model refuses', async () => {
    const nonsense = { state: 'nonsense' };
    await expect(cards.create({ ...owner, ...nonsense })).rejects.toThrow("Invalid state 'nonsense'");
    await expect(cards.createMany([owner, { ...owner, ...nonsense }])).rejects.toThrow("Invalid state 'nonsense'");
    expect(await cards.count()).toBe(0);
    const { id } = await cards.create(owner);
    await expect(cards.update(id, nonsense)).rejects.toThrow("Invalid state 'nonsense'");
    await expect(cards.updateMany([{ id, changes: nonsense }])).rejects.toThrow("Invalid state 'nonsense'");
    expect((await cards.findById(id))?.state).toBe('active');
  });

  it('does without a change list where the schema has none', async () => {
    const offers = new Repository<Offer>(database, OfferModel, new OrvikEventEmitter());
    const offer = await offers.create({ ...owner, name: 'Free tea' });
    expect((await offers.update(offer.id, { name: 'Free coffee' })).name).toBe('Free coffee');
  });
});

describe('updating', () => {
  const serverCard = { ...owner, id: 'a', createdAt: new Date(DAY), modifiedAt: new Date(DAY), _delta: [] };
  beforeEach(() => database.write(() => database.create('Card', { ...serverCard, _options: '{"a":1,"b":{"c":2}}' })));

  it.each([
    { why: 'merges an object into the stored one', options: { b: { d: 3 } }, stored: { a: 1, b: { c: 2, d: 3 } } },
    { why: 'clears it with an empty one', options: {}, stored: {} },
  ])('$why', async ({ options, stored }) => {
    const card = await cards.update('a', { options });
    expect(card.options).toEqual(stored);
    expect([...card._delta]).toEqual(['options']);
  });

  it('notes each changed field once, and tells of the change without the bookkeeping', async () => {
    await cards.update('a', { displayName: 'x', id: 'other', _delta: ['y'] });
    const card = await cards.update('a', { displayName: 'x', lastSyncedAt: new Date(0), number: '1' });
    expect([...card._delta]).toEqual(['displayName', 'lastSyncedAt', 'number']);
    expect(card.modifiedAt?.getTime()).toBeGreaterThan(DAY);
    expect(events[1]).toMatchObject({
      id: 'a',
      changes: { displayName: 'x', number: '1', modifiedAt: card.modifiedAt },
    });
    expect(events[1]?.changes).not.toHaveProperty('lastSyncedAt');
  });

  it('stores the objects inside the parts of a record, and tracks a field given as JSON text by its plain name', async () => {
    const { id } = await cards.create({ ...owner, _delta: [] });
    const card = await cards.update(id, { widgets: [{ key: 'bag', icon: { name: 'bag' } }], _formData: '{"a":1}' });
    expect(card.widgets[0]?._icon).toBe('{"name":"bag"}');
    expect(card.formData).toEqual({ a: 1 });
    expect(card._delta).toEqual(['widgets', 'formData']);
  });

  it('changes nothing for an empty change, but tells of it', async () => {
    const card = await cards.update('a', {});
    expect(card.modifiedAt).toEqual(new Date(DAY));
    expect([...card._delta]).toEqual([]);
    expect(events).toMatchObject([{ name: 'updated', changes: {} }]);
  });

  it('keeps a deleted record deleted', async () => {
    await cards.delete('a');
    const card = await cards.update('a', { number: '1' });
    expect([...card._delta]).toEqual(['__deleted__', 'number']);
    expect(card.deletedAt).not.toBeNull();
  });

  it('fails for a record that is gone before or at the write', async () => {
    const missing = { code: 'repository_operation_failed', message: "Entity with id 'x' not found" };
    await expect(cards.update('x', {})).rejects.toMatchObject(missing);
    class Slow extends CardRepository {
      protected override beforeUpdate(_id: string, changes: Values): Values {
        database.write(() => database.delete(database.objects('Card')));
        return changes;
      }
    }
    const slow = new Slow(database, CardModel, new OrvikEventEmitter());
    await expect(slow.update('a', {})).rejects.toMatchObject({ code: 'repository_not_found' });
  });
});

describe('deleting', () => {
  beforeEach(async () => {
    await threeCards();
    events.length = 0;
  });

  it('marks the record for upload, and again when asked again', async () => {
    await cards.delete('a');
    await cards.delete('a');
    const card = await cards.findById('a', { includeSoftDeleted: true });
    expect([...(card?._delta ?? [])]).toEqual(['__deleted__']);
    expect(events).toMatchObject([{ name: 'deleted', id: 'a', owner: 'p1', data: { id: 'a' } }, { id: 'a' }]);
  });

  it('removes it for good when asked to, and then reads it no more', async () => {
    await cards.delete('a', { hard: true });
    expect(await cards.findById('a', { includeSoftDeleted: true })).toBeNull();
    expect(events).toEqual([{ name: 'deleted', id: 'a', owner: 'p1', context: { owner: 'p1' }, source: 'realm' }]);
  });

  it('takes a record that vanished meanwhile for deleted', async () => {
    class Slow extends CardRepository {
      protected override beforeDelete(record: Stored<Card>): void {
        database.write(() => database.delete(record));
      }
    }
    const bus = new OrvikEventEmitter();
    const told: Values[] = [];
    bus.on('deleted', (data: Values) => told.push(data));
    await new Slow(database, CardModel, bus).delete('a');
    expect(told).toEqual([{ id: 'a', owner: 'p1', context: { owner: 'p1' }, source: 'realm' }]);
  });
});

describe('batches', () => {
  beforeEach(async () => {
    await threeCards();
    events.length = 0;
  });

  it('store rows, objects included, as nothing to upload, all or none', async () => {
    const made = await cards.createMany([
      { ...owner, id: 'd', createdAt: new Date(0), options: { a: 1 } },
      { ...owner, createdAt: new Date(0) },
    ]);
    expect(made.map(({ _delta }) => [..._delta])).toEqual([[], []]);
    const [changed] = await cards.updateMany([{ id: 'd', changes: { formData: { b: 2 } } }]);
    expect(changed).toMatchObject({ options: { a: 1 }, formData: { b: 2 }, _delta: [] });
    const rows = ['e', 'a'].map((id) => ({ ...owner, id, createdAt: new Date(0) }));
    await expect(cards.createMany(rows)).rejects.toMatchObject({ code: 'repository_operation_failed' });
    expect(await cards.exists('e')).toBe(false);
  });

  it('change and remove known records, deleted ones too, without a word', async () => {
    await cards.delete('a');
    events.length = 0;
    const changes = { number: '7' };
    const updated = await cards.updateMany([
      { id: 'b', changes },
      { id: 'x', changes },
      { id: 'a', changes },
    ]);
    expect(updated.map(({ id, number }) => `${id}${number}`)).toEqual(['b7', 'a7']);
    await cards.deleteMany(['a', 'b', 'x']);
    expect(idsOf(await cards.findWithOptions())).toBe('c');
    expect(events).toEqual([]);
  });
});

it("passes a feature's own coded error on, and counts what it did", async () => {
  const refused = new AppError({ code: 'card_not_found' });
  jest.spyOn(database, 'objects').mockImplementationOnce((): Results<never> => {
    throw refused;
  });
  await expect(cards.find()).rejects.toBe(refused);
  await cards.create(owner);
  expect(cards.getHealth().details).toMatchObject({ operationCount: 1, queryCount: 1 });
  expect(await cards.getMetrics()).toMatchObject({ totalEntities: 1, operationsPerformed: 1 });
});

it('times each operation, with how much it gave or how it failed', async () => {
  const metrics = RepositoryPerformanceMetrics.getInstance();
  metrics.clear();
  await cards.createMany([owner, owner]);
  await cards.find();
  await cards.findById('x');
  await expect(cards.findById('')).rejects.toThrow();
  await expect(cards.create({ ...owner, number: 'bad' })).rejects.toThrow();
  const { operationBreakdown } = metrics.getSnapshot();
  const groupOf = (operation: string) => operationBreakdown[`${operation}:Card:CardTestRepository`];
  expect(groupOf('find')).toMatchObject({ totalCalls: 1, totalRecords: 2 });
  expect(groupOf('findById')).toMatchObject({ totalCalls: 2, failedCalls: 1, totalRecords: 0 });
  expect(operationHistory.operations.map(({ errorType }) => errorType)).toEqual([
    undefined,
    undefined,
    undefined,
    'repository_validation_error',
    'unknown',
  ]);
});
