import { givenMaster } from '@/cards/testing/records';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { toCatalogueEntry } from './catalogue';
import { isQueryLongEnough, searchCatalogue } from './masterSearch';

const inCountries = (...countries: string[]) => ({
  discover: { regions: countries.map((country) => ({ country })) },
});

const MASTERS = {
  daily: { name: 'Daily Coffee', ...inCountries('SG') },
  bean: { name: 'Rewards', brand: { short: 'Bean Bar' }, tags: { keyword: ['coffee', 'tea'], category: ['cafe'] } },
  kopi: { name: 'Kopicoffee' },
  tokyo: { name: 'Tokyo Coffee', ...inCountries('JP') },
  ramen: { name: '拉麺クラブ' },
  aplus: { name: 'A+ (Plus)' },
  cakes: { name: 'Pâtisserie Club' },
};

it.each<{ query: string; found: string[]; categoryTags?: string[] }>([
  { query: 'coffee', found: ['daily', 'bean'] },
  { query: '  COFFEE  rewards', found: ['bean'] },
  { query: 'coffee', categoryTags: ['cafe'], found: ['bean'] },
  { query: 'coffee japan', found: ['tokyo'] },
  { query: 'japan', found: ['tokyo'] },
  { query: '拉', found: ['ramen'] },
  { query: 'a+ (plus)', found: ['aplus'] },
  { query: 'patisserie', found: ['cakes'] },
  { query: 'nothing', found: [] },
])('finds $found for "$query" $categoryTags', async ({ query, categoryTags, found }) => {
  const database = await openTestDatabase();
  const catalogue = Object.entries(MASTERS).map(([id, data]) =>
    toCatalogueEntry(givenMaster(database, { id, ...data })),
  );
  const results = await searchCatalogue(catalogue, { query, regions: ['SG'], categoryTags });
  expect(results?.map(({ id }) => id)).toEqual(found);
});

it.each([
  ['k', false],
  [' k ', false],
  ['ko', true],
  ['車', true],
  ['か', true],
  ['', false],
])('searches for "%s": %s', (query, isSearched) => expect(isQueryLongEnough(query)).toBe(isSearched));
