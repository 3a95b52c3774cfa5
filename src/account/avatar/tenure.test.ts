import { tenureOf } from './tenure';

const YEAR = 31_557_600_000;
const NOW = new Date('2026-06-01T12:00:00Z');
const ago = (ms: number) => new Date(NOW.getTime() - ms);

it.each([
  { who: 'nobody knows since when', since: null, shown: { years: 0, sinceYear: 2026, hasRing: false } },
  { who: 'the clock was wrong', since: ago(-YEAR), shown: { years: 0, sinceYear: 2026, hasRing: false } },
  { who: 'almost three years', since: ago(3 * YEAR - 1), shown: { years: 2, hasRing: false } },
  { who: 'three years', since: ago(3 * YEAR), shown: { years: 3, hasRing: true, isDecade: false } },
  { who: 'almost ten years', since: ago(10 * YEAR - 1), shown: { years: 9, isDecade: false } },
  { who: 'ten years', since: ago(10 * YEAR), shown: { years: 10, isDecade: true, isPioneer: false } },
  { who: 'one of the first', since: new Date('2014-12-31T23:59:59Z'), shown: { isDecade: true, isPioneer: true } },
])('shows what is due: $who', ({ since, shown }) => {
  expect(tenureOf(since, NOW)).toMatchObject(shown);
});
