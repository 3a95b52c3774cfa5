import {
  cardHasCountry,
  compareScoredCards,
  containsWholeWord,
  expandCamelCase,
  isInDetectedCountry,
  scoreCardForSearch,
  scoreWord,
  startsAtBoundary,
} from './scoring';
import { parseSearchQuery } from './searchQuery';

const tags = (...keyword: string[]) => ({ keyword });
const inCountries = (...countries: string[]) => ({
  regions: countries.map((country) => ({ country })),
});

it.each<{ query: string; regions: string[]; exact: string[]; prefix: string[] }>([
  { query: 'coffee', regions: ['SG'], exact: [], prefix: [] },
  { query: 'coffee sg', regions: ['MY'], exact: ['SG'], prefix: [] },
  { query: 'japan jp', regions: ['SG'], exact: ['JP'], prefix: [] },
  { query: '日本', regions: ['SG'], exact: ['JP'], prefix: [] },
  { query: 'my', regions: ['SG'], exact: [], prefix: [] },
  { query: 'us', regions: ['US', 'CA'], exact: ['US'], prefix: [] },
  { query: 'back to school', regions: ['SG'], exact: ['TO'], prefix: [] },
  { query: 'indo', regions: ['SG'], exact: [], prefix: ['ID'] },
  { query: 'aus', regions: [], exact: [], prefix: ['AT', 'AU'] },
  { query: 'per', regions: [], exact: [], prefix: ['PE', 'FR'] },
  { query: 'south', regions: [], exact: [], prefix: [] },
  { query: 'japan france china', regions: [], exact: ['JP', 'FR'], prefix: [] },
  { query: ' \u3000 ', regions: ['SG'], exact: [], prefix: [] },
])('finds the countries in "$query"', ({ query, regions, exact, prefix }) => {
  const parsed = parseSearchQuery(query, regions);
  expect([parsed.exactCountryCodes, parsed.prefixCountryCodes]).toEqual([exact, prefix]);
  expect(parsed.effectiveRegions).toEqual([...new Set([...regions, ...exact, ...prefix])]);
  expect(parsed.hasKeywords).toBe(query.trim() !== '');
});

it.each([
  { name: 'Daily Coffee', score: 0 },
  { name: 'CoffeeHouse', score: 0 },
  { name: 'Coffees & Teas', score: 0 },
  { name: '24Coffee', score: 0 },
  { name: 'Bean Bar', keyword: 'coffee', score: 1 },
  { name: 'Coffeeland', score: 2 },
  { name: 'Bean Bar', keyword: 'coffeeshop', score: 3 },
  { name: 'Kopicoffee', score: 4 },
])('gives $score points to $name ($keyword) for "coffee"', ({ name, keyword = '', score }) => {
  expect(scoreCardForSearch({ name, tags: tags(keyword) }, ['coffee'])).toBe(score);
});

it('takes what is typed as it stands', () => {
  expect(scoreCardForSearch({ name: 'C+ (Plus)' }, ['c+', '(plus)'])).toBe(0);
  expect(scoreCardForSearch({ name: 'Anything' }, ['.*'])).toBe(4);
});

it.each([
  { text: '24-Seven', word: 'seven', whole: true, begins: true },
  { text: 'Coffee', word: 'coffees', whole: false, begins: false },
  { text: 'BestPriceland', word: 'price', whole: false, begins: true },
  { text: '', word: 'coffee', whole: false, begins: false },
  { text: 'Coffee', word: '', whole: false, begins: false },
])('tells whether "$text" holds "$word"', ({ text, word, whole, begins }) => {
  expect([containsWholeWord(text, word), startsAtBoundary(text, word)]).toEqual([whole, begins]);
});

it('parts words written together', () => {
  expect(expandCamelCase('HTMLParser BestPrice')).toBe('HTML Parser Best Price');
});

it.each([
  { name: 'Japan Home', score: 0 },
  { name: 'Kopi', score: 5 },
  { name: 'Kopi', countries: ['SG'], score: 4 },
])('gives $score points to $name in $countries for a country', ({ name, countries = ['JP'], score }) => {
  const master = { name, discover: inCountries(...countries) };
  expect(scoreWord(master, 'Japan', 'JP')).toBe(score);
  expect(cardHasCountry(master, 'JP')).toBe(countries.includes('JP'));
});

it('puts cards of a named country first, then the better match, the more popular, the name', () => {
  const { searchWords, exactCountryCodes, wordCountryCodes } = parseSearchQuery('coffee sg', ['MY']);
  const masters = [
    { name: 'Coffee SG Deals', discover: inCountries('MY') },
    { name: 'Daily Coffee', discover: inCountries('SG') },
    { name: 'Coffee Club', discover: inCountries('SG'), popularity: 7 },
    { name: 'A Coffee', discover: inCountries('SG') },
    { name: 'Coffeeland', discover: inCountries('SG'), popularity: 9 },
  ];
  const scored = masters.map((master) => ({
    name: master.name,
    popularity: master.popularity ?? 0,
    score: scoreCardForSearch(master, searchWords, wordCountryCodes),
    inDetectedCountry: isInDetectedCountry(master, exactCountryCodes),
  }));
  expect(scored.sort(compareScoredCards).map(({ name, score }) => [name, score])).toEqual([
    ['Coffee Club', 5],
    ['A Coffee', 5],
    ['Daily Coffee', 5],
    ['Coffeeland', 7],
    ['Coffee SG Deals', 0],
  ]);
});
