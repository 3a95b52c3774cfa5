/** Amounts that go in steps between two bounds. A method's own bounds hold before those of the order. */

interface AmountConstraints {
  readonly min: number;
  readonly max: number;
  readonly increment: number;
}

interface GivenBounds {
  readonly methodMin?: number;
  readonly methodMax?: number;
  readonly methodIncrement?: number;
  readonly orderMin?: number;
  readonly orderMax?: number;
  readonly orderIncrement?: number;
}

export const resolveConstraints = (given: GivenBounds): AmountConstraints => ({
  min: given.methodMin ?? given.orderMin ?? 1,
  max: given.methodMax ?? given.orderMax ?? Number.POSITIVE_INFINITY,
  increment: given.methodIncrement ?? given.orderIncrement ?? 1,
});

const ROUNDING = { nearest: Math.round, down: Math.floor, up: Math.ceil };

/** Binary fractions are a little off: 0.3 is three steps of 0.1. */
const stepsTo = (value: number, { min, increment }: AmountConstraints): number =>
  Number(((value - min) / increment).toFixed(6));

export function roundToIncrement(
  value: number,
  constraints: AmountConstraints,
  mode: keyof typeof ROUNDING = 'nearest',
): number {
  const { min, max, increment } = constraints;
  if (value <= min) return min;
  if (value >= max) return max;
  return Math.min(max, min + ROUNDING[mode](stepsTo(value, constraints)) * increment);
}

export const calculateAdjustedAmount = (current: number, delta: number, constraints: AmountConstraints): number =>
  roundToIncrement(current + delta, constraints);

export const isValidAmount = (amount: number, constraints: AmountConstraints): boolean =>
  amount >= constraints.min && amount <= constraints.max && Number.isInteger(stepsTo(amount, constraints));
