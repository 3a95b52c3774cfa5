import { getField, getValue, isObject, mergeObject } from './objects';

it('merges records at every depth and leaves both sides as they were', () => {
  const base = { a: { b: 1, c: [1, 2] }, kept: true };
  const overlay = { a: { c: [3], d: { e: null } }, kept: undefined };
  expect(mergeObject(base, overlay)).toEqual({ a: { b: 1, c: [3], d: { e: null } }, kept: undefined });
  expect(base).toEqual({ a: { b: 1, c: [1, 2] }, kept: true });
  expect(mergeObject(base, null)).toEqual(base);
});

it('takes no prototype from the data of a server', () => {
  const merged = mergeObject({}, JSON.parse('{"__proto__":{"admin":true}}'));
  expect(merged).not.toHaveProperty('admin');
});

it('knows a record from other objects', () => {
  expect([{}, Object.create(null), [], new Date(), null, 'a'].map(isObject)).toEqual([
    true,
    true,
    false,
    false,
    false,
    false,
  ]);
});

it('reads a value by its path', () => {
  const source = { card: { items: [{ sku: 'x' }] } };
  expect(getValue(source, 'card.items.0.sku')).toBe('x');
  expect(getValue(source, 'card.owner.name')).toBeUndefined();
});

it('reads a field only if it is of the expected kind', () => {
  const reply = { total: 12, isPaid: false, lines: [], bag: { note: '12' } };
  expect([getField(reply, 'total', 'number'), getField(reply, 'bag.note', 'number')]).toEqual([12, undefined]);
  expect([getField(reply, 'isPaid', 'flag'), getField(reply, 'total', 'flag')]).toEqual([false, undefined]);
  expect([getField(reply, 'lines', 'list'), getField(reply, 'bag', 'list')]).toEqual([[], undefined]);
  expect([getField(reply, 'bag', 'object'), getField(reply, 'lines', 'object')]).toEqual([{ note: '12' }, undefined]);
});
