import type { CatalogueEntry } from '@/cards/search/catalogue';
import { getCategoryCards } from './categoryCards';
import { getFeaturedCards, type Shopper } from './featured';

const DAY = 24 * 60 * 60 * 1000;
const NOW = new Date('2026-05-15T12:00:00Z').getTime();

type Given = Partial<Omit<CatalogueEntry, 'thumbnail'>> & { readonly brand?: string; readonly daysOld?: number };

const entry = (id: string, { brand, daysOld = 100, ...more }: Given = {}): CatalogueEntry => ({
  thumbnail: { id, name: id, brandShort: brand, createdAt: new Date(NOW - daysOld * DAY) },
  brandKey: id,
  keywords: [],
  categories: [],
  countries: [],
  popularity: null,
  isFeatured: false,
  isShown: true,
  ...more,
});
const many = (count: number, prefix: string, more: Given = {}) =>
  Array.from({ length: count }, (_, place) => entry(`${prefix}${String(place).padStart(2, '0')}`, more));

const shopper: Shopper = {
  country: 'SG',
  regions: ['SG'],
  categories: [{ key: 'food', title: 'Food', tags: ['Cafe', 'bakery'] }],
  excludedIds: new Set(),
  brandAffinities: {},
  categoryAffinities: {},
};

/** "id:reason" of each card, in order. */
const rank = (entries: readonly CatalogueEntry[], more: Partial<Shopper> = {}) =>
  getFeaturedCards(entries, { ...shopper, ...more }).map(({ id, featuredReason }) => `${id}:${featuredReason}`);

beforeEach(() => jest.useFakeTimers({ now: NOW }));
afterEach(() => jest.useRealTimers());

it.each<{ what: string; entries: CatalogueEntry[]; more?: Partial<Shopper>; row: string[] }>([
  {
    what: 'what brands feature, then what is popular only here, then what is popular here, too',
    entries: [
      entry('everywhere', { popularity: 90 }),
      entry('here', { popularity: 10, countries: ['SG'] }),
      entry('featured', { isFeatured: true }),
      entry('featuredAbroad', { isFeatured: true, countries: ['JP'] }),
      entry('hidden', { isFeatured: true, isShown: false }),
    ],
    row: ['featured:featured', 'everywhere:popular', 'here:popular'],
  },
  {
    what: 'no card that the person has',
    entries: [entry('mine', { isFeatured: true }), entry('other', { isFeatured: true })],
    more: { excludedIds: new Set(['mine']) },
    row: ['other:featured'],
  },
  {
    what: 'a popular card before another that the person cares for less, and no affinity above 5 or below 0',
    entries: [
      entry('plain', { isFeatured: true, popularity: 60 }),
      entry('loved', { isFeatured: true, popularity: 50 }),
      entry('adored', { isFeatured: true, popularity: 49 }),
      entry('disliked', { isFeatured: true, popularity: 55 }),
    ],
    more: { brandAffinities: { loved: 5, adored: 10, disliked: -5 } },
    row: ['loved:featured', 'adored:featured', 'plain:featured', 'disliked:featured'],
  },
  {
    what: 'the brand with the earlier name first among equals',
    entries: [entry('1', { isFeatured: true, brand: 'Zeta' }), entry('2', { isFeatured: true, brand: 'älpha' })],
    row: ['2:featured', '1:featured'],
  },
  {
    what: 'from other countries only what the person cares for, wherever it is written how',
    entries: [
      entry('stranger', { countries: ['JP'] }),
      entry('favourite', { countries: ['JP'] }),
      entry('cafe', { countries: ['JP'], categories: ['Cafe'] }),
    ],
    more: { brandAffinities: { favourite: 1 }, categoryAffinities: { food: 2 } },
    row: ['cafe:recommended', 'favourite:recommended'],
  },
  {
    what: 'cards as new for two weeks, unless they are popular',
    entries: [
      entry('young', { isFeatured: true, daysOld: 14 }),
      entry('old', { isFeatured: true, daysOld: 14.001 }),
      entry('popular', { popularity: 1, daysOld: 1 }),
    ],
    row: ['old:featured', 'young:new', 'popular:popular'],
  },
])('shows $what', ({ entries, more, row }) => expect(rank(entries, more)).toEqual(row));

it.each([
  { featured: 5, shown: 12 },
  { featured: 7, shown: 12 },
  { featured: 8, shown: 8 },
])('fills a row of $featured up to $shown with what is offered here', ({ featured, shown }) => {
  const entries = [...many(featured, 'featured', { isFeatured: true }), ...many(20, 'other')];
  expect(rank(entries)).toHaveLength(shown);
});

it('counts all cards of a category, and shows those that stand nowhere else', () => {
  const entries = [
    entry('shown', { categories: ['Cafe'] }),
    ...many(25, 'bakery', { categories: ['bakery', 'Cafe'] }),
    entry('otherCase', { categories: ['cafe'] }),
    entry('abroad', { categories: ['Cafe'], countries: ['JP'] }),
  ];
  const food = { tags: ['Cafe', 'bakery'] };
  const { results, count } = getCategoryCards(entries, food, ['SG'], new Set(['shown']));
  expect([results.length, results[0]?.id, count]).toEqual([20, 'bakery00', 26]);
  expect(getCategoryCards(entries, { tags: [] }, ['SG'])).toEqual({ results: [], count: 0 });
});
