import { withTexts } from './suggestionTexts';

const shown = (...descriptions: readonly string[]) =>
  withTexts(descriptions.map((description) => ({ id: description, description, provider: 'here' }))).map(
    ({ display, area }) => [display, area],
  );

it.each([
  {
    what: 'leaves out what all have in common',
    given: ['A, Central, Hong Kong', 'B Road, Central, hong kong', 'C, Wan Chai, Hong Kong'],
    texts: [
      ['A', 'Central'],
      ['B Road', 'Central'],
      ['C', 'Wan Chai'],
    ],
  },
  {
    what: 'keeps a street with its number',
    given: ['10, Hill Street, Singapore', '12, Hill Street, Singapore'],
    texts: [
      ['10, Hill Street', ''],
      ['12, Hill Street', ''],
    ],
  },
  {
    what: 'says where the only one is',
    given: ['Hill Street, London'],
    texts: [['Hill Street', 'London']],
  },
  {
    what: 'always leaves a name',
    given: ['Singapore', 'Orchard, Singapore', ' , '],
    texts: [
      ['Singapore', ''],
      ['Orchard', 'Singapore'],
      [' , ', ''],
    ],
  },
])('$what', ({ given, texts }) => {
  expect(shown(...given)).toEqual(texts);
});
