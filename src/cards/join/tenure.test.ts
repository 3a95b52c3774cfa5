import { formatTenurePeriod } from './tenure';

it.each([
  ['P1Y', 'annual'],
  ['P2Y', '/2 yr'],
  ['P6M', '/6 mo'],
  ['P30D', 'monthly'],
  ['P14D', '/14 days'],
  [undefined, '/year'],
])('names the time of %s in English when nobody translates: %s', (tenure, expected) => {
  expect(formatTenurePeriod(tenure)).toBe(expected);
});

it.each([
  ['P1Y', 'annual'],
  ['P2Y', 'years 2'],
  ['P1Y6M', 'annual'],
  ['P364D', 'annual'],
  ['P6M', 'months 6'],
  ['P1M', 'monthly'],
  ['P30D', 'monthly'],
  ['P14D', 'days 14'],
  [undefined, 'year'],
])('names the time of %s: %s', (tenure, expected) => {
  const translate = (key: string, { count }: { count?: number } = {}) =>
    [key.split('.').at(-1), count].join(' ').trim();
  expect(formatTenurePeriod(tenure, translate)).toBe(expected);
});
