import { CUSTOM_CARD } from '@/data/records/cards/cardMaster';
import { cardBelongsToCategory, determineTargetCategory } from './categories';
import { deriveBalancedCategories } from './clustering';
import { sortCardsByUsage, sortCategoriesByUsage } from './usage';

type Group = [count: number, tags: string];

/** So many cards of each card master, whose tags are written from broad to narrow. */
function wallet(groups: readonly Group[], globalize: object = {}) {
  const tagsOf = (tags: string) => ({ category: tags.split(' > ').filter(Boolean), system: [], user: [], keyword: [] });
  const masters = new Map(groups.map(([, tags], id) => [`m${id}`, { id: `m${id}`, tags: tagsOf(tags), ...globalize }]));
  const cards = groups.flatMap(([count], master) =>
    Array.from({ length: count }, (_, card) => ({ id: `${master}-${card}`, masterId: `m${master}` })),
  );
  return { cards, masters };
}

const each = (count: number, size: number): Group[] => Array.from({ length: count }, (_, tag) => [size, `t${tag}`]);

it.each<[string, Group[], Record<string, number>]>([
  [
    'a narrow category gives its cards to a broad one',
    [
      [6, 'food > coffee'],
      [3, 'food > bakery'],
      [3, 'retail'],
    ],
    { food: 9, uncategorized: 3 },
  ],
  [
    'both stay where both have enough',
    [
      [10, 'food > coffee'],
      [5, 'food'],
      [5, 'travel > airline'],
    ],
    { coffee: 10, food: 5, travel: 5 },
  ],
  [
    'the narrowest goes first',
    [
      [3, 'food'],
      [5, 'food > coffee'],
      [5, 'food > coffee > espresso'],
    ],
    { food: 13 },
  ],
  [
    'three others are no category in a large wallet',
    [
      [4, 'food > coffee'],
      [4, 'food > bakery'],
      [9, 'beauty'],
      [3, 'fashion'],
    ],
    { beauty: 9, food: 8 },
  ],
  [
    'there are twelve at most',
    each(14, 5),
    { ...Object.fromEntries(each(12, 5).map(([size, tag]) => [tag, size])), uncategorized: 10 },
  ],
  ['an empty wallet has none', [], {}],
])('sorts cards so that %s', (_why, groups, sizes) => {
  const { cards, masters } = wallet(groups);
  const { categories, assignment } = deriveBalancedCategories(cards, masters);
  const members = (category: string) => [...assignment.values()].filter((assigned) => assigned === category).length;
  expect(categories.map(({ category }) => [category, members(category)])).toEqual(Object.entries(sizes));
  expect(assignment.size).toBe(cards.length);
});

it('names categories as brands do in the language of the app, and asks others only for what is missing', () => {
  const globalize = {
    default: 'ja',
    t: { en: { tags: { category: { food: 'Food & Drink', tea_house: 'tea_house' } } } },
  };
  const { cards, masters } = wallet(
    [
      [5, 'food'],
      [5, 'tea_house'],
      [5, 'health-care'],
    ],
    { globalize },
  );
  const other = {
    id: 'other',
    tags: { category: ['tea_house'] },
    globalize: { t: '{"EN":{"tags":{"category":{"tea_house":"Tea"}}}}' },
  };
  const findMasters = jest.fn(() => [other]);
  const { categories } = deriveBalancedCategories(cards, masters, undefined, findMasters);
  expect(categories.map(({ displayName }) => displayName)).toEqual(['Food & Drink', 'Tea', 'Health Care']);
  expect(findMasters.mock.calls).toEqual([[['tea_house', 'health-care']]]);
});

it('counts the tags of cards that the person made', () => {
  const tags = { category: [' Books ', null] };
  const cards = Array.from({ length: 5 }, (_, id) => ({ id: `${id}`, masterId: CUSTOM_CARD, tags }));
  const foreign = cards.map((card) => ({ ...card, id: `x${card.id}`, masterId: 'm1' }));
  const { assignment } = deriveBalancedCategories([...cards, ...foreign], new Map());
  expect([assignment.get('0'), assignment.get('x0')]).toEqual(['books', 'uncategorized']);
});

it('finds the category in which a card is listed', () => {
  const [all, food, other] = ['all', 'food', 'uncategorized'].map((category) => ({ category }));
  if (!all || !food || !other) throw new Error('Three categories are needed');
  expect(determineTargetCategory(['food'], all, [all, food, other])).toBe(all);
  expect(determineTargetCategory(['food'], other, [all, food, other])).toBe(food);
  expect(determineTargetCategory([], other, [all, food, other])).toBe(other);
  expect(determineTargetCategory(['tea'], food, [all, food, other])).toBeUndefined();
  expect(cardBelongsToCategory(undefined, food)).toBe(false);
});

describe('usage', () => {
  const cards = [
    { id: 'far', _lastUsed: new Date(900) },
    { id: 'near', _lastUsed: new Date(100) },
    { id: 'nearest', createdAt: 50 },
    { id: 'unused' },
  ];
  const distances = new Map([
    ['far', 5000],
    ['near', 1200],
    ['nearest', 300],
  ]);

  it('puts near cards first, then those used last', () => {
    expect(sortCardsByUsage(cards, distances).map(({ id }) => id)).toEqual(['nearest', 'near', 'far', 'unused']);
    expect(sortCardsByUsage(cards).map(({ id }) => id)).toEqual(['far', 'near', 'nearest', 'unused']);
  });

  it('orders categories by their cards, the others always last', () => {
    const categories = ['uncategorized', 'idle', 'recent', 'close'].map((category) => ({ category }));
    const assignment = new Map([
      ['far', 'recent'],
      ['near', 'close'],
      ['nearest', 'uncategorized'],
      ['unused', 'idle'],
    ]);
    const sorted = sortCategoriesByUsage(categories, cards, assignment, distances);
    expect(sorted.map(({ category }) => category)).toEqual(['close', 'recent', 'idle', 'uncategorized']);
  });
});
