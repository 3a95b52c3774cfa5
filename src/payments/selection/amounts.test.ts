import { calculateAdjustedAmount, isValidAmount, resolveConstraints, roundToIncrement } from './amounts';

const byTwo = { min: 1, max: 10, increment: 2 };

it.each([
  ['the nearest step', roundToIncrement(7.3, byTwo), 7],
  ['the step above', roundToIncrement(7.3, byTwo, 'up'), 9],
  ['the most, off all steps', calculateAdjustedAmount(9, 3, byTwo), 10],
  ['the least', calculateAdjustedAmount(3, -5, byTwo), 1],
  ['a step of cents', roundToIncrement(0.3, { min: 0, max: 1, increment: 0.1 }, 'down').toFixed(2), '0.30'],
])('rounds to %s', (_, rounded, expected) => expect(rounded).toBe(expected));

it('takes a method’s own bounds before those of the order, also where they are 0', () => {
  expect(resolveConstraints({ methodMin: 0, orderMin: 5, orderMax: 9 })).toEqual({ min: 0, max: 9, increment: 1 });
  expect([6, 7, 11].map((amount) => isValidAmount(amount, byTwo))).toEqual([false, true, false]);
});
