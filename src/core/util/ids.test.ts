import { generateId, generateShortId } from './ids';

it('never gives the same record id twice, also within one moment', () => {
  const ids = Array.from({ length: 5000 }, generateId);
  expect(ids.filter((id) => !/^[0-9a-f]{24}$/.test(id))).toEqual([]);
  expect(new Set(ids).size).toBe(ids.length);
  expect(generateShortId()).not.toBe(generateShortId());
});
