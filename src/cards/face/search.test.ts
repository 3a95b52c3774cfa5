import { matchesSearchQuery } from './search';

const text = 'coffee,Harbour Roasters,HR,\nAnna,4711-22,Pâtisserie,ガム';

it.each([
  ['har', true, 'the beginning of a word'],
  ['arbour', false, 'the middle of a word'],
  ['ROASTERS harb', true, 'words in any order and case'],
  ['cofe', true, 'one letter for a double one'],
  ['annna', false, 'more letters than there are'],
  ['4711', true, 'digits'],
  ['patis', true, 'letters without their accents'],
  ['pâtis', true, 'letters with them'],
  ['カム', false, 'another Japanese letter'],
  ['harbour tea', false, 'one word that is missing'],
  ['h(ar', true, 'what would mean something in a pattern'],
  ['  ', true, 'nothing'],
])('looks for %j: %s, %s', (query, found) => {
  expect(matchesSearchQuery(text, query)).toBe(found);
});

it('answers at once for a long run of one letter', () => {
  const start = performance.now();
  expect(matchesSearchQuery(`${'a'.repeat(40)}b`, 'aA'.repeat(10).concat('c'))).toBe(false);
  expect(performance.now() - start).toBeLessThan(200);
});
