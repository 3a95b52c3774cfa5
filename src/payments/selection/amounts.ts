/** Amounts that go in steps between two bounds. A method's own bounds hold before those of the order. */
import { constrainValueToStep } from '@/forms/inputs/stepper/steps';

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

/** Less isn't worth a payment, unless somebody's settings say otherwise. */
const LEAST = 1;

export const resolveConstraints = (given: GivenBounds): AmountConstraints => ({
  min: given.methodMin ?? given.orderMin ?? LEAST,
  max: given.methodMax ?? given.orderMax ?? Number.POSITIVE_INFINITY,
  increment: given.methodIncrement ?? given.orderIncrement ?? 1,
});

const ROUNDING = { nearest: Math.round, down: Math.floor, up: Math.ceil };

export const roundToIncrement = (
  value: number,
  { min, max, increment }: AmountConstraints,
  mode: keyof typeof ROUNDING = 'nearest',
): number => (value >= max ? max : constrainValueToStep(value, min, max, increment, ROUNDING[mode]));

export const calculateAdjustedAmount = (current: number, delta: number, constraints: AmountConstraints): number =>
  roundToIncrement(current + delta, constraints);

export const isValidAmount = (amount: number, { min, max, increment }: AmountConstraints): boolean =>
  amount <= max && constrainValueToStep(amount, min, undefined, increment) === amount;
