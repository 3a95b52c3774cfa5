/**
 * Whoever writes a text that comes down with the records can fill it with anything. Reading one must not stop the app:
 * an expression that begins anew at each of thousands of blanks takes minutes.
 */
import { buildPlans } from '@/cards/join/presentment/plans';
import { expandCamelCase } from '@/cards/search/scoring';
import { resolveAddress } from '@/core/addresses/addresses';
import { withoutCardWord } from '@/links/searchIndex/words';
import { extractTag } from '@/places/placeFacts';
import { parseRewardValue } from '@/rewards/rules/values';

const LENGTH = 100_000;
const long = (part: string): string => `x${part.repeat(LENGTH / part.length)}!`;
const seller = { commerce: null, payments: { currency: { code: 'SGD' } } };

it.each<[string, string, (text: string) => unknown]>([
  ['a place’s name', ' ', extractTag],
  ['the level of a stamp card', '1', parseRewardValue],
  ['the level of a stamp card', '111,', parseRewardValue],
  ['a street', ' ', (street) => resolveAddress({ street, city: 'Singapore', country: 'SG' })],
  ['a programme’s name', 'A', expandCamelCase],
  ['a programme’s name', ' ', withoutCardWord],
  ['a plan’s title', '1', (title) => buildPlans([{ unitPrice: 1, title }], seller)],
])('reads %s of thousands of “%s” in no time', (_what, part, read) => {
  const text = long(part);
  const begun = performance.now();
  read(text);
  expect(performance.now() - begun).toBeLessThan(500);
});
