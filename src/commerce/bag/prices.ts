/** What a line of a bag costs, and the taxes in or on an amount. */
import { AppError } from '@/core/errors/appError';
import { NETWORK } from '@/core/errors/codes';
import type { BagItem, ChoiceGroup, ChoiceValue, Tax } from '../bagRecord';

/** Shops mark what was chosen, or only say how many of it. */
export const isChosen = ({ selected, quantity }: ChoiceValue): boolean => selected ?? (quantity ?? 0) > 0;

/** Of the chosen values, each with what was chosen for it in turn: a drink of a menu can have a size. */
export function choicesPrice(groups: readonly ChoiceGroup[] | null | undefined): number {
  if (!Array.isArray(groups)) return 0;
  const values = groups
    .flatMap((group: ChoiceGroup) => group?.values ?? [])
    .filter((value) => value && isChosen(value));
  return values.reduce(
    (sum, { price, quantity, options, bundles }) =>
      sum + ((price ?? 0) + choicesPrice(options) + choicesPrice(bundles)) * (quantity ?? 1),
    0,
  );
}

type Priced = Pick<BagItem, 'unitPrice' | 'options' | 'bundles'>;

/** Of one piece as the person wants it. What a choice takes off makes nothing else in the bag cheaper. */
export function configuredUnitPrice({ unitPrice, options, bundles }: Priced): number {
  if (typeof unitPrice !== 'number') {
    throw new AppError({
      code: NETWORK.REQUEST_INVALID,
      message: 'Cannot calculate price: unitPrice is missing',
    });
  }
  return Math.max(0, unitPrice + choicesPrice(options) + choicesPrice(bundles));
}

/** Each rate takes its part of the whole amount; none is taken of another. */
export const taxOf = (amount: number, taxes: readonly Tax[], isIncluded: boolean): number =>
  taxes.reduce((sum, { rate }) => sum + (isIncluded ? amount - amount / (1 + (rate ?? 0)) : amount * (rate ?? 0)), 0);
