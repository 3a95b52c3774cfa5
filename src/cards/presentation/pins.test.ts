import { buildUpdatedTags, filterPinned, getPinTimestamp, sortWithPins } from './pins';

const tagged = (...user: string[]) => ({ system: ['s'], user, category: [], keyword: ['k'] });

it.each([
  [0, tagged('vip', 'top:0')],
  [0, tagged('top:-5')],
  [0, tagged('top:soon')],
  [200, tagged('vip', 'top:200')],
])('reads %d as the time of the pin', (time, tags) => {
  expect(getPinTimestamp(tags)).toBe(time);
});

it('pins also what carries a pin without effect, keeps all other tags, and lets go of every pin', () => {
  const pinned = buildUpdatedTags(tagged('top:0', 'vip', 'top:100'), 300);
  expect(pinned).toEqual(tagged('vip', 'top:300'));
  expect(buildUpdatedTags(pinned)).toEqual(tagged('vip'));
  expect(buildUpdatedTags(null, 1).user).toEqual(['top:1']);
});

it('puts pinned cards first, the latest on top', () => {
  const [old, plain, recent] = ['top:100', 'vip', 'top:200'].map((tag) => ({ tags: tagged(tag) }));
  const cards = [old, plain, recent].filter((card) => card !== undefined);
  expect([sortWithPins(cards), filterPinned(cards)]).toEqual([
    [recent, old, plain],
    [old, recent],
  ]);
  expect(sortWithPins(cards.slice(1, 2))).toEqual([plain]);
});
