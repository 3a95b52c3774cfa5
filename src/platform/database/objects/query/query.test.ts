import { matches } from '../../matches';
import { engines } from '../../testing/engines';
import type { Database, ObjectSchema } from '../../types';

const noon = new Date('2026-05-01T12:00:00Z');
const later = new Date('2026-05-01T13:00:00Z');

const schema: ObjectSchema[] = [
  {
    name: 'Brand',
    embedded: true,
    properties: { short: 'string?', isOpen: 'bool?', since: 'date?', regions: 'Region[]', tags: 'string[]' },
  },
  { name: 'Region', embedded: true, properties: { country: 'string?', cities: 'string[]' } },
  { name: 'Picture', primaryKey: 'id', properties: { id: 'string', url: 'string?', brand: 'Brand' } },
  {
    name: 'Sample',
    primaryKey: 'id',
    properties: {
      id: 'string',
      name: { type: 'string', optional: true, indexed: true },
      other: 'string?',
      count: 'int?',
      price: 'double?',
      isNew: 'bool?',
      at: 'date?',
      brand: 'Brand',
      tags: 'string[]',
      picture: 'Picture',
      pictures: 'Picture[]',
    },
  },
];

type Values = Record<string, unknown>;
interface Case {
  query: string;
  args?: unknown[];
  matching: Values;
  other: Values;
}

const cases: Case[] = [
  { query: 'name == $0', args: ['Ann'], matching: { name: 'Ann' }, other: { name: 'ann' } },
  { query: 'name = $0', args: ['Ann'], matching: { name: 'Ann' }, other: {} },
  { query: 'name != $0', args: ['Ann'], matching: {}, other: { name: 'Ann' } },
  { query: 'name == $0', args: [null], matching: {}, other: { name: '' } },
  { query: 'name == $0', args: [''], matching: { name: '' }, other: {} },
  { query: 'name == $0', args: [undefined], matching: {}, other: { name: 'undefined' } },
  { query: 'name == null', matching: {}, other: { name: 'null' } },
  { query: 'name != null', matching: { name: 'null' }, other: {} },
  { query: 'name == "it\'s \\"so\\""', matching: { name: 'it\'s "so"' }, other: { name: 'its so' } },
  { query: "name == 'AND (' || count == -2", matching: { name: 'AND (' }, other: { count: 2 } },
  { query: 'name == $1 && other == $0', args: ['b', 'a'], matching: { name: 'a', other: 'b' }, other: { name: 'b' } },
  { query: 'name == other', matching: { name: 'a', other: 'a' }, other: { name: 'a', other: 'b' } },
  { query: 'isNew == true', matching: { isNew: true }, other: { isNew: false } },
  { query: 'isNew == false', matching: { isNew: false }, other: {} },
  { query: 'isNew == $0', args: [true], matching: { isNew: true }, other: {} },
  { query: 'count < 5', matching: { count: 4 }, other: { count: 5 } },
  { query: 'count <= 5', matching: { count: 5 }, other: {} },
  { query: 'price > 1.5', matching: { price: 1.51 }, other: { price: 1.5 } },
  { query: '$0 <= count', args: [5], matching: { count: 5 }, other: { count: 4 } },
  { query: 'at >= $0', args: [noon], matching: { at: noon }, other: { at: new Date(noon.getTime() - 1) } },
  { query: 'at > $0', args: ['2026-05-01T12:00:00Z'], matching: { at: later }, other: { at: noon } },
  { query: 'at == null OR at > $0', args: [noon], matching: {}, other: { at: noon } },
  { query: 'NOT count > 5', matching: {}, other: { count: 6 } },
  { query: 'NOT (name == "a" AND count > 5)', matching: { name: 'a' }, other: { name: 'a', count: 6 } },
  { query: '!(name == "a") && count == 1', matching: { count: 1 }, other: { name: 'a', count: 1 } },
  {
    query: 'name == "a" || name == "b" && count == 1',
    matching: { name: 'a' },
    other: { name: 'b' },
  },
  { query: '(name == "a" or name == "b") and count == 1', matching: { name: 'b', count: 1 }, other: { name: 'a' } },
  { query: 'id IN $0', args: [['in', 'x']], matching: {}, other: {} },
  { query: 'name IN $0', args: [new Set(['a', null])], matching: { name: 'a' }, other: { name: 'b' } },
  { query: 'name == null OR NOT name IN $0', args: [['a']], matching: {}, other: { name: 'a' } },
  { query: 'at IN $0', args: [[noon]], matching: { at: noon }, other: { at: later } },
  { query: 'name CONTAINS $0', args: ['n*'], matching: { name: 'An*n' }, other: { name: 'AN*N' } },
  { query: 'name CONTAINS[c] $0', args: ['STRASSE'], matching: { name: 'Hauptstrasse' }, other: { name: 'Str' } },
  { query: 'name CONTAINS[c] $0', args: ['CAFÉ Ж'], matching: { name: 'ein café жук' }, other: { name: 'cafe ж' } },
  { query: 'name CONTAINS[c] $0', args: ['a[b]?'], matching: { name: 'xA[B]?x' }, other: { name: 'abc' } },
  { query: 'name CONTAINS[c] $0', args: [''], matching: { name: '' }, other: {} },
  // More than SQLite takes as a pattern.
  { query: 'name CONTAINS[c] $0 || count == 1', args: ['x'.repeat(13_000)], matching: { count: 1 }, other: {} },
  { query: 'NOT name CONTAINS "a"', matching: {}, other: { name: 'a' } },
  { query: 'name BEGINSWITH $0', args: ['ab'], matching: { name: 'abc' }, other: { name: 'cab' } },
  { query: 'name BEGINSWITH[c] $0', args: ['ÄB'], matching: { name: 'äbc' }, other: { name: 'abc' } },
  { query: 'name ==[c] $0', args: ['ÄB'], matching: { name: 'äb' }, other: { name: 'äbc' } },
  { query: 'tags.@count > 0', matching: { tags: ['a'] }, other: {} },
  { query: 'tags.@count == 0', matching: {}, other: { tags: [null] } },
  { query: 'ANY tags == $0', args: ['b'], matching: { tags: ['a', 'b'] }, other: { tags: ['ab'] } },
  { query: '$0 IN tags', args: ['b'], matching: { tags: ['a', 'b'] }, other: {} },
  { query: 'brand == null', matching: {}, other: { brand: {} } },
  { query: 'brand.short == null', matching: {}, other: { brand: { short: 'x' } } },
  { query: 'brand.isOpen == true', matching: { brand: { isOpen: true } }, other: { brand: {} } },
  {
    query: 'brand.since <= $0',
    args: [noon],
    matching: { brand: { since: noon } },
    other: { brand: { since: later } },
  },
  { query: 'brand.tags.@count == 1', matching: { brand: { tags: ['a'] } }, other: { brand: {} } },
  {
    query: 'ANY brand.regions.country == $0',
    args: ['SG'],
    matching: { brand: { regions: [{ country: 'DE' }, { country: 'SG' }] } },
    other: { brand: { short: 'SG', regions: [{ country: 'DE' }] } },
  },
  {
    query: 'ANY brand.regions.cities CONTAINS[c] $0',
    args: ['ber'],
    matching: { brand: { regions: [{ cities: ['Bonn', 'Berlin'] }] } },
    other: { brand: { regions: [{ country: 'Berlin' }] } },
  },
  {
    query: 'ANY brand.regions (country == "SG" && cities == $.name)',
    matching: { name: 'Bedok', brand: { regions: [{ country: 'SG', cities: ['Bedok'] }] } },
    other: { name: 'Bedok', brand: { regions: [{ country: 'SG' }, { country: 'MY', cities: ['Bedok'] }] } },
  },
  { query: 'picture.url == $0', args: ['u'], matching: { picture: { id: 'p', url: 'u' } }, other: {} },
  { query: 'picture.url == null', matching: {}, other: { picture: { id: 'p', url: 'u' } } },
  {
    query: 'pictures.@count == 2',
    matching: { pictures: [{ id: 'p' }, { id: 'q' }] },
    other: { pictures: [{ id: 'r' }] },
  },
  {
    query: 'ANY pictures.brand.short BEGINSWITH $0',
    args: ['b'],
    matching: { pictures: [{ id: 'p' }, { id: 'q', brand: { short: 'bc' } }] },
    other: { pictures: [{ id: 'r', url: 'b' }] },
  },
  { query: 'TRUEPREDICATE AND id == "in"', matching: {}, other: {} },
  { query: 'FALSEPREDICATE OR id == "in"', matching: {}, other: {} },
];

describe.each(engines)('queries of the $name', (engine) => {
  let database: Database;
  beforeAll(async () => {
    database = await engine.openDatabase({ path: ':memory:', schemaVersion: 1, schema });
  });
  afterEach(() => {
    database.write(() => {
      for (const { name, embedded } of schema) if (!embedded) database.delete(database.objects(name));
    });
  });
  afterAll(() => database.close());

  const idsOf = (query: string, ...args: unknown[]) =>
    database
      .objects<{ id: string }>('Sample')
      .filtered(query, ...args)
      .map(({ id }) => id);

  it.each(cases)('$query with $args', ({ query, args = [], matching, other }) => {
    database.write(() => {
      database.create('Sample', { ...other, id: 'out' });
      database.create('Sample', { ...matching, id: 'in' });
    });
    expect(idsOf(query, ...args)).toEqual(['in']);
    const inHand = database.objects<{ id: string }>('Sample').filter((sample) => matches(sample, query, ...args));
    expect(inHand.map(({ id }) => id)).toEqual(['in']);
  });

  it.each([
    ['secret == 1', [], "'Sample' has no property 'secret'"],
    ['name.x == 1', [], "'name' has no property 'x'"],
    ['brand.secret == 1', [], "'Brand' has no property 'secret'"],
    ['name == $1', ['a'], 'no argument for $1'],
    ['name ==', [], 'not understood'],
    ['name == "a" name == "b"', [], 'not understood'],
    ['(name == "a"', [], 'not understood'],
    ['name == "a"; DROP TABLE Sample', [], 'not understood'],
    ['name IN $0', ['a'], 'IN takes a list'],
    ['tags (name == "a")', [], "'tags' holds no objects"],
  ])('refuses %s', (query, args, message) => {
    expect(() => idsOf(query, ...args)).toThrow(message);
  });

  it('orders by several fields, nulls first and equals as they were stored', () => {
    const rows = [
      { id: 'a', count: 2, brand: { short: 'x' } },
      { id: 'b', count: 1, brand: { short: 'z' } },
      { id: 'c', count: 1, brand: { short: 'y' } },
      { id: 'd', brand: { short: 'y' } },
      { id: 'e', count: 1, brand: { short: 'y' } },
    ];
    database.write(() => {
      for (const row of rows) database.create('Sample', row);
    });
    const all = database.objects<{ id: string }>('Sample');
    const orderOf = (results: typeof all) => results.map(({ id }) => id).join('');
    expect(orderOf(all)).toBe('abcde');
    expect(orderOf(all.sorted('count'))).toBe('dbcea');
    expect(orderOf(all.sorted('count', true))).toBe('abced');
    expect(orderOf(all.sorted([['count', true], 'brand.short']))).toBe('acebd');
    expect(orderOf(all.sorted('brand.short').sorted('count').filtered('count != null'))).toBe('ceba');
  });
});
