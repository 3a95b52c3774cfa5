import { composeTitle, includesSearchToken, isNoCard, toCompactToken, withoutCardWord } from './words';

it.each([
  ['Bean Co', 'BeanCo'],
  ['K-Cups', 'KCups'],
  ['$5', '$5'],
  ['!!!', ''],
])('writes %s as %s', (text, compact) => expect(toCompactToken(text)).toBe(compact));

it.each([
  { text: 'Coffee-Bean 10% off', token: 'Coffee Bean', isIn: true },
  { text: 'Bean Coffee Roasters Gift', token: 'Roasters Ltd', isIn: true },
  { text: 'Pizza Ltd', token: 'Roasters Ltd', isIn: false },
  { text: 'Free latte', token: ' ', isIn: false },
])('finds "$token" in "$text": $isIn', ({ text, token, isIn }) => expect(includesSearchToken(text, token)).toBe(isIn));

it('names a brand once', () => {
  expect(composeTitle('Bean Co', 'Free Latte')).toBe('Bean Co Free Latte');
  expect(composeTitle('Bean Co', 'Bean Co Free Latte')).toBe('Bean Co Free Latte');
  expect(composeTitle('Bean Co', '')).toBe('Bean Co');
});

it.each([
  ['Gold Card', 'Gold'],
  ['Card Gold', 'Gold'],
  ['会员卡', '会员'],
  ['Card', 'Card'],
])('calls the card %s by %s', (name, called) => expect(withoutCardWord(name)).toBe(called));

it('knows what is no card', () => {
  expect(['Library Pass', 'Staff ID', 'パスポート', 'Passion Club'].map(isNoCard)).toEqual([true, true, true, false]);
});
