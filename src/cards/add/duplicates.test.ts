import { findCustomCardDuplicate } from './duplicates';

const held = (id: string, number: string | null, cardName?: string, personId = 'p') => ({
  id,
  number,
  personId,
  formData: cardName === undefined ? null : { cardName },
});

const CARDS = [
  held('other', 'AB1234', 'Gym', 'somebody'),
  held('nameless', 'AB1234'),
  held('newer', 'AB1234', ' Gym '),
  held('older', 'AB1234', 'Gym'),
];

it.each([
  ['ab 12 34', 'Gym', 'newer'],
  ['AB1234', 'gym', undefined],
  ['AB1234', '  ', undefined],
  ['', 'Gym', undefined],
  [undefined, 'Gym', undefined],
])('finds for the number %p and the name %p the card %p', (number, name, expected) => {
  expect(findCustomCardDuplicate(CARDS, 'p', number, name)?.id).toBe(expected);
});
