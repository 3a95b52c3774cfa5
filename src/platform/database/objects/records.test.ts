import { engines } from '../testing/engines';
import type { Database, ObjectSchema } from '../types';

interface Name {
  first: string;
  nick: string | null;
}
interface Badge {
  id: string;
  label: string | null;
}
interface Person {
  id: string;
  email: string | null;
  age: number;
  name: Name | null;
  homes: Array<{ city: string | null; since: Date | null; rooms: string[] }>;
  tags: Array<string | null>;
  details: unknown;
  badge: Badge | null;
  badges: Badge[];
  _notes: string | null;
}

let nextId = 0;
const schema: ObjectSchema[] = [
  { name: 'Name', embedded: true, properties: { first: 'string', nick: { type: 'string?', default: 'none' } } },
  { name: 'Home', embedded: true, properties: { city: 'string?', since: 'date?', rooms: 'string[]' } },
  { name: 'Badge', primaryKey: 'id', properties: { id: 'string', label: 'string?' } },
  {
    name: 'Person',
    primaryKey: 'id',
    properties: {
      id: { type: 'string', default: () => `made-${nextId++}` },
      email: 'string?',
      age: { type: 'int', default: 18 },
      name: 'Name',
      homes: { type: 'list', objectType: 'Home' },
      tags: { type: 'list', objectType: 'string', optional: true },
      details: 'mixed?',
      badge: 'Badge',
      badges: 'Badge[]',
      _notes: 'string?',
    },
  },
  {
    name: 'Everything',
    properties: {
      text: 'string?',
      whole: 'int?',
      real: 'double?',
      amount: 'decimal128?',
      flag: 'bool?',
      at: 'date?',
      any: 'mixed?',
      dates: 'date[]',
    },
  },
];

describe.each(engines)('records of the $name', (engine) => {
  let database: Database;
  beforeEach(async () => {
    database = await engine.openDatabase({ path: ':memory:', schemaVersion: 1, schema });
  });
  afterEach(() => database.close());

  const store = (values: Partial<Person> & Record<string, unknown>, mode?: 'all' | 'modified') =>
    database.write(() => database.create<Person>('Person', values, mode));
  const find = (id: string) => database.objectForPrimaryKey<Person>('Person', id);

  it.each([
    ['text', ['', 'Grüße\u0000 👋', 'x'.repeat(100_000)]],
    ['whole', [0, -1, 2 ** 31, -(2 ** 40)]],
    ['real', [0.1, -1e-9, 12345678.9]],
    ['amount', [0.07, 1999.99]],
    ['flag', [true, false]],
    ['at', [new Date(0), new Date('2026-05-01T12:00:00.123Z'), new Date(-1)]],
    ['any', ['text', 1.5, false, { list: [1, { at: new Date(5) }], none: null }]],
    ['dates', [[new Date(5), null, new Date(6)]]],
  ])('gives back every %s as it was stored, and nothing for null', (name, values) => {
    const record = database.write(() => database.create<Record<string, unknown>>('Everything', {}));
    for (const value of [...values, null]) {
      database.write(() => {
        record[name] = value;
      });
      const [found] = database.objects<Record<string, unknown>>('Everything');
      expect(found?.[name]).toEqual(name === 'dates' ? (value ?? []) : value);
    }
  });

  it.each([
    [{ email: 5 }, "'Person.email' takes a text, not a number"],
    [{ age: null }, "'Person.age' takes a value, not null"],
    [{ age: '5' }, "'Person.age' takes a whole number, not a string"],
    [{ name: { nick: 'x' } }, "'Name.first' takes a value"],
    [{ name: 'Ann' }, "'Person.name' takes an object, not a string"],
    [{ tags: 'a' }, "'Person.tags' takes a list, not a string"],
    [{ homes: [{ since: 'soon' }] }, "'Home.since' takes a valid date, not a string"],
  ])('refuses %j', (values, message) => {
    expect(() => store(values as never)).toThrow(message);
    expect(database.objects('Person')).toHaveLength(0);
  });

  it('fills defaults and ignores fields that the schema does not name', () => {
    const person = store({ name: { first: 'Ann' } as Name, unknown: 1 });
    expect(person.id).toMatch(/^made-/);
    expect(person.toJSON()).toEqual({
      ...{ id: person.id, email: null, age: 18, name: { first: 'Ann', nick: 'none' } },
      ...{ homes: [], tags: [], details: null, badge: null, badges: [], _notes: null },
    });
  });

  it('updates the given fields of a known record, unless it must be new', () => {
    store({ id: 'a', email: 'a@b.c', age: 30, _notes: 'long' });
    store({ id: 'a', email: null, age: undefined }, 'modified');
    expect(find('a')?.toJSON()).toMatchObject({ email: null, age: 30, _notes: 'long' });
    expect(() => store({ id: 'a' })).toThrow("'Person' record with the key 'a' already exists");
    expect(database.objects('Person')).toHaveLength(1);
  });

  it('lets a record object follow its row, and gives the changed row a new one', () => {
    const [ann, ben] = [store({ id: 'a', age: 1 }), store({ id: 'b' })];
    const everybody = database.objects<Person>('Person');
    const shown = [...everybody];
    database.write(() => {
      ann.age = 2;
      expect(find('a')).toBe(ann);
    });
    expect(ann.age).toBe(2);
    expect(everybody[0]).not.toBe(shown[0]);
    expect(everybody[0]?.age).toBe(2);
    expect(everybody[1]).toBe(ben);
    expect(find('a')).toBe(everybody[0]);
  });

  it('stores changes of embedded objects and lists in place', () => {
    store({ id: 'a', name: { first: 'Ann', nick: null }, homes: [{ city: 'Bonn' }, { city: 'Köln' }] as never });
    const held = find('a');
    const heldHome = held?.homes[1];
    database.write(() => {
      if (!held?.name || !heldHome) throw new Error('missing');
      held.name.nick = 'Annie';
      held.tags.push('x', null);
      held.homes.shift();
      heldHome.rooms.push('bath');
      heldHome.since = new Date(5);
      // A query in the same write sees it all.
      expect(database.objects('Person').filtered('ANY homes.rooms == "bath" AND tags.@count == 2')).toHaveLength(1);
    });
    const expected = {
      name: { first: 'Ann', nick: 'Annie' },
      tags: ['x', null],
      homes: [{ city: 'Köln', since: new Date(5), rooms: ['bath'] }],
    };
    expect(held?.toJSON()).toMatchObject(expected);
    expect({ ...find('a')?.name }).toEqual(expected.name);
    // What was read before the commit is an old copy now: writing it back could undo somebody's change.
    expect(() =>
      database.write(() => {
        if (heldHome) heldHome.city = 'Ulm';
      }),
    ).toThrow('read it again');
  });

  it('keeps accessors that callers define, on records and on embedded objects', () => {
    const person = store({ id: 'a', name: { first: 'Ann', nick: '{"x":1}' } });
    const define = (target: object, field: string) =>
      Object.defineProperty(target, 'parsed', {
        configurable: true,
        get: () => JSON.parse(String(Reflect.get(target, field))),
        set(value: unknown) {
          this[field] = JSON.stringify(value);
        },
      }) as { parsed: unknown };
    const [onRecord, onName] = [define(person, '_notes'), define(person.name ?? {}, 'nick')];
    expect(onName.parsed).toEqual({ x: 1 });
    database.write(() => {
      onRecord.parsed = [1];
      onName.parsed = [2];
    });
    expect(find('a')).toMatchObject({ _notes: '[1]', name: { nick: '[2]' } });
  });

  it.each([
    ['a property', (person: Person) => Object.assign(person, { age: 1 })],
    ['an embedded object', (person: Person) => Object.assign(person.name ?? {}, { first: 'x' })],
    ['a list', (person: Person) => person.tags.push('x')],
    ['a new record', () => database.create('Person', {})],
    ['a deletion', (person: Person) => database.delete(person)],
  ])('refuses %s outside a write', (_what, change) => {
    const person = store({ id: 'a', name: { first: 'Ann', nick: null } });
    expect(() => change(person)).toThrow('inside a write transaction');
  });

  it('says of a deleted record that it is gone', () => {
    const person = store({ id: 'a' });
    database.write(() => database.delete(person));
    expect(person.isValid()).toBe(false);
    expect(() => person.age).toThrow("'Person' record has been deleted");
    expect(find('a')).toBeNull();
    // The next record must not be taken for the deleted one.
    store({ id: 'a', age: 7 });
    expect(person.isValid()).toBe(false);
    expect(find('a')?.age).toBe(7);
  });

  it('links records, made along with their owner or known before', () => {
    const known = database.write(() => database.create<Badge>('Badge', { id: 'known' }));
    const badges = [{ id: 'new', label: 'x' }, known] as Badge[];
    const person = store({ id: 'a', badge: known, badges });
    expect(person.badges.map(({ id }) => id)).toEqual(['new', 'known']);
    expect(person.badge).toBe(known);
    database.write(() => {
      const list = person.badges;
      database.delete(known);
      expect([person.badge, person.badges, list.length]).toEqual([null, list, 1]);
      person.badges.push({ id: 'third', label: null });
    });
    expect(find('a')?.toJSON()).toMatchObject({ badge: null, badges: [{ id: 'new', label: 'x' }, { id: 'third' }] });
    expect(database.objects('Badge')).toHaveLength(2);
  });

  it('gives a record its linked ones back when their deletion is undone, and else lets go of them', () => {
    const person = store({ id: 'a', badges: [{ id: 'x', label: null }] });
    const remove = () => {
      database.delete(database.objectForPrimaryKey('Badge', 'x') ?? []);
      expect(person.badges).toHaveLength(0);
    };
    const changeMind = () => {
      remove();
      throw new Error('no');
    };
    expect(() => database.write(changeMind)).toThrow('no');
    expect(person.badges).toHaveLength(1);
    database.write(remove);
    // Another record under the same key is not the one that was linked.
    database.write(() => database.create('Badge', { id: 'x' }));
    expect(find('a')?.badges).toHaveLength(0);
  });

  it('keeps the links to a record that was deleted and made anew under its key in one write', () => {
    const makeBadge = (id: string) => database.write(() => database.create<Badge>('Badge', { id, label: 'old' }));
    const [x, y] = [makeBadge('x'), makeBadge('y')];
    const given = store({ id: 'a', badge: x, badges: [x, y] });
    const untouched = store({ id: 'b', badge: x, badges: [x, y] });
    expect([given.badges, untouched.badges].map(({ length }) => length)).toEqual([2, 2]);
    database.write(() => {
      database.delete(x);
      expect([given.badges, untouched.badges].map(({ length }) => length)).toEqual([1, 1]);
      const anew = { id: 'x', label: 'new' };
      Object.assign(given, { badge: anew, badges: [anew, y] });
    });
    for (const person of [find('a'), find('b')]) {
      expect(person?.toJSON()).toMatchObject({ badge: { label: 'new' }, badges: [{ label: 'new' }, { id: 'y' }] });
    }
  });

  it('lets go of a record that was made and deleted in one write', () => {
    const person = store({ id: 'a' });
    database.write(() => {
      const badge = { id: 'x', label: null };
      Object.assign(person, { badge, badges: [badge] });
      database.delete(person.badge ?? []);
    });
    database.write(() => database.create('Badge', { id: 'x' }));
    expect(find('a')?.toJSON()).toMatchObject({ badge: null, badges: [] });
  });

  it('undoes a failed write as a whole', () => {
    const [ann, ben] = [store({ id: 'a', age: 1, tags: ['x'] }), store({ id: 'b', age: 1 })];
    const all = database.objects<Person>('Person');
    const told = jest.fn();
    all.addListener(told);
    database.addChangeListener(told);
    let made: { isValid(): boolean } | undefined;
    expect(() =>
      database.write(() => {
        ann.age = 2;
        ann.tags.push('y');
        made = database.create('Person', { id: 'c', badge: { id: 'x' } });
        database.delete(ben);
        expect(all.map(({ id }) => id)).toEqual(['a', 'c']);
        throw new Error('changed my mind');
      }),
    ).toThrow('changed my mind');
    expect(all.map((person) => person.toJSON())).toMatchObject([
      { id: 'a', age: 1, tags: ['x'] },
      { id: 'b', age: 1 },
    ]);
    expect([ann.age, ben.isValid(), made?.isValid(), database.isInTransaction]).toEqual([1, true, false, false]);
    expect(database.objects('Badge')).toHaveLength(0);
    expect(told).not.toHaveBeenCalled();
  });

  it('changes nothing of a record when one value is refused, also in a write that goes on', () => {
    store({ id: 'a', email: 'old' });
    database.write(() => {
      expect(() => database.create('Person', { id: 'a', email: 'new', age: 'old' }, 'all')).toThrow("'Person.age'");
    });
    expect(find('a')?.email).toBe('old');
  });

  it('undoes changes that nobody has read yet', () => {
    const person = store({ id: 'a', age: 1, tags: ['x'] });
    const fail = () => {
      person.age = 2;
      person.tags.push('y');
      throw new Error('no');
    };
    expect(() => database.write(fail)).toThrow('no');
    expect([person.age, person.tags]).toEqual([1, ['x']]);
  });

  it('finds a record again whose deletion and successor were undone', () => {
    const person = store({ id: 'a', age: 1 });
    const fail = () => {
      database.delete(person);
      expect(database.create<Person>('Person', { id: 'a', age: 2 }).age).toBe(2);
      throw new Error('no');
    };
    expect(() => database.write(fail)).toThrow('no');
    expect([find('a')?.age, person.isValid()]).toEqual([1, true]);
  });

  it('refuses a write inside a write, and undoes both', () => {
    expect(() =>
      database.write(() => {
        database.create('Person', {});
        store({});
      }),
    ).toThrow('do not nest');
    expect(database.objects('Person')).toHaveLength(0);
  });

  it('refuses work that waits: its end would be outside the transaction', () => {
    expect(() => database.write(async () => database.create('Person', {}))).toThrow('cannot wait');
    expect(database.objects('Person')).toHaveLength(0);
  });

  it('ends its records with the database', () => {
    const person = store({ id: 'a' });
    const all = database.objects('Person');
    database.close();
    expect([database.isClosed, person.isValid()]).toEqual([true, false]);
    for (const use of [() => person.age, () => all.length, () => database.objects('Person'), () => store({})]) {
      expect(use).toThrow('closed');
    }
  });
});
