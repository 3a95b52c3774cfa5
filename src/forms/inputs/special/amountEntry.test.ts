import { readAmount, readTill } from './amountEntry';

/** Key by key, as a keyboard with a comma or a point gives them. */
const type = (keys: string, precision = 2) =>
  [...keys].reduce((before, key) => readAmount(before.text + key, precision, before.text), {
    text: '',
    amount: null as number | null,
  });

it.each([
  { keys: '12.5', text: '12.5', amount: 12.5 },
  { keys: '12,5', text: '12,5', amount: 12.5 },
  { keys: '1,200', text: '1200', amount: 1200 },
  { keys: '12.5.', text: '12.5', amount: 12.5 },
  { keys: '１２．５', text: '12.5', amount: 12.5 },
  { keys: '12.', text: '12.', amount: 12 },
  { keys: '.5', text: '0.5', amount: 0.5 },
  { keys: '1.999', text: '1.99', amount: 1.99 },
  { keys: '007', text: '7', amount: 7 },
  { keys: 'x', text: '', amount: null },
  { keys: '12.5', precision: 0, text: '12.5', amount: 12 },
  { keys: '0.001', precision: 0, text: '0.00', amount: 0 },
  { keys: '1.200', precision: 0, text: '1200', amount: 1200 },
  { keys: '1.2345', precision: 3, text: '1.234', amount: 1.234 },
])('takes $keys as $amount', ({ keys, precision, ...result }) => {
  expect(type(keys, precision)).toEqual(result);
});

it.each([
  ['1,234.56', 1234.56],
  ['1.234,56', 1234.56],
  ['S$ 1,234', 1234],
  ['1.234.567', 1234567],
  ['12.50', 12.5],
  ['S$ 7.50', 7.5],
  ['٧٫٥٠', 7.5],
  ['1 234,50 kr', 1234.5],
  ['1e3', null],
  ['S$5 – S$8', null],
])('reads the pasted %s', (pasted, amount) => {
  expect(readAmount(pasted, 2).amount).toBe(amount);
});

it('takes no decimals for more, where only whole amounts are wanted', () => {
  const typed = [...'7,5'].reduce((before, key) => readTill(before + key, 0, before).text, '');
  expect(readTill(typed, 0, typed).digits).toBe('7');
  expect(readTill('S$ 7.50', 0).digits).toBe('7');
});
