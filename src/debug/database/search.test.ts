import { allSchemas } from '@/data/database/schemas';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { type AnyRecord, countMarks, type Filters, NO_FILTERS, newestFirst, searchRecords } from './search';
import { safeSerializeRealmObject } from './serialize';
import { validateCollection, validateRealmObject } from './validation';

const OCCURRED = new Date('2025-02-03T14:05:09Z');
const WRITTEN = { createdAt: OCCURRED, modifiedAt: OCCURRED };

async function openFilled(): Promise<Database> {
  const database = await openTestDatabase();
  database.write(() => {
    database.create('Person', { id: 'mira', ...WRITTEN, phoneList: [{ id: 'a', fullNumber: '+6591234567' }] });
    database.create('CardMaster', { id: 'tea', ...WRITTEN, name: 'Tea Club', state: 'active' });
    database.create('Card', {
      id: 'one',
      createdAt: OCCURRED,
      masterId: 'tea',
      personId: 'mira',
      state: 'active',
      _delta: ['displayName'],
    });
    database.create('Card', {
      id: 'two',
      createdAt: OCCURRED,
      masterId: 'gone',
      personId: 'mira',
      state: 'active',
      deletedAt: OCCURRED,
    });
    database.create('Card', {
      id: 'three',
      createdAt: OCCURRED,
      masterId: 'gone',
      personId: 'mira',
      state: 'pending',
      number: '4711',
    });
    database.create('AppEvent', { id: 'event', object: 'card', action: 'view', ...WRITTEN, occurredAt: OCCURRED });
  });
  return database;
}

const find = (database: Database, type: string, text: string, filters: Filters = NO_FILTERS): unknown[] =>
  searchRecords(database, database.objects<AnyRecord>(type), type, text, filters).map(({ id }) => id);

it.each<{ type: string; text?: string; filters?: Partial<Filters>; found: string[] }>([
  { type: 'Card', text: 'tea cl', found: ['one'] },
  { type: 'Card', text: '471', found: ['three'] },
  { type: 'Card', text: '   ', found: ['one', 'two', 'three'] },
  { type: 'Card', filters: { state: 'active' }, found: ['one', 'two'] },
  { type: 'Card', filters: { state: 'active', marks: ['deleted'] }, found: ['two'] },
  { type: 'Card', text: 'mira', filters: { marks: ['unsent'] }, found: ['one'] },
  { type: 'Person', text: '9123', found: ['mira'] },
  { type: 'AppEvent', text: '2025-02', found: ['event'] },
  { type: 'AppEvent', text: '2025-03', found: [] },
])('finds $found of $type by "$text" and $filters', async ({ type, text = '', filters, found }) => {
  const ids = find(await openFilled(), type, text, { ...NO_FILTERS, ...filters });
  expect(ids.sort()).toEqual(found.sort());
});

it('can be asked for a text in every type, newest first', async () => {
  const database = await openFilled();
  for (const { name } of allSchemas.filter(({ embedded }) => !embedded)) {
    expect(() => find(database, name, "it's")).not.toThrow();
    expect(() => newestFirst(database.objects(name), name).length).not.toThrow();
    expect(() => countMarks(database.objects(name), name)).not.toThrow();
  }
});

it('counts states by how many have them, and only the marks that there are', async () => {
  const database = await openFilled();
  expect(countMarks(database.objects('Card'), 'Card')).toEqual({
    states: [
      { state: 'active', count: 2 },
      { state: 'pending', count: 1 },
    ],
    marks: expect.arrayContaining([
      { mark: 'unsent', count: 1 },
      { mark: 'deleted', count: 1 },
    ]),
  });
});

it('finds nothing wrong with a sound record, and each damage of another', async () => {
  const database = await openFilled();
  const check = (values: AnyRecord) => {
    const card = database.write(() => database.create('Card', { id: 'one', ...WRITTEN, ...values }, 'modified'));
    return validateRealmObject(card.toJSON(), 'Card', database).errors.map(({ field }) => field);
  };
  expect(check({})).toEqual([]);
  const future = new Date(Date.now() + 7 * 86_400_000);
  expect(check({ _forms: '{', createdAt: future, state: 'lost', masterId: 'gone' })).toEqual([
    'createdAt',
    'state',
    'masterId',
    '_forms',
  ]);
  const { validCount, invalidCount, corrupted } = validateCollection('Card', database);
  expect([validCount, invalidCount]).toEqual([0, 3]);
  expect(corrupted[0]).toMatchObject({ isValid: false, summary: '✗ 4 errors' });
  expect(validateCollection('AppEvent', database)).toMatchObject({ validCount: 1, invalidCount: 0 });
});

it.each([
  { time: 'yesterday', finding: 'Invalid timestamp format' },
  { time: '2999-01-01', finding: 'Timestamp is in the future' },
  { time: -1, finding: 'Suspicious numeric timestamp' },
  { time: new Date(Date.now() + 9e8), finding: undefined },
])('says of an active time of $time: $finding', async ({ time, finding }) => {
  const { errors } = validateRealmObject({ id: 'o', activeTime: time }, 'Place', await openTestDatabase());
  expect(errors[0]?.message).toBe(finding);
});

it('makes plain data of whatever can be read', async () => {
  const database = await openFilled();
  const card = database.objectForPrimaryKey('Card', 'one');
  expect(safeSerializeRealmObject(card)).toMatchObject({
    id: 'one',
    createdAt: OCCURRED.toISOString(),
    _delta: ['displayName'],
  });
  const shared = { at: OCCURRED };
  const value: AnyRecord = { first: shared, list: [shared], act: () => 1 };
  value.self = value;
  const plain = { at: OCCURRED.toISOString() };
  expect(safeSerializeRealmObject(value)).toEqual({
    first: plain,
    list: [plain],
    act: '[Function]',
    self: '[Circular]',
  });
});
