import { useMemo, useState } from 'react';
import { roundToCurrency } from '@/core/money/money';
import type { GiftCardDenomination } from './denominations';
import type { DenominationSelection } from './giftCardSale';

type Quantities = ReadonlyMap<string, number>;

/** What the program no longer sells doesn't count any more. */
function select(denominations: readonly GiftCardDenomination[], quantities: Quantities) {
  const activeSelections = denominations.flatMap((denomination): DenominationSelection[] => {
    const quantity = quantities.get(denomination.key) ?? 0;
    return quantity > 0 ? [{ denomination, quantity }] : [];
  });
  return { activeSelections, totalItems: activeSelections.reduce((sum, { quantity }) => sum + quantity, 0) };
}

/** Nothing for amounts of several currencies, which can't be bought together. */
export function priceOf(selections: readonly DenominationSelection[]) {
  const [currency, ...others] = new Set(selections.map(({ denomination }) => denomination.currency));
  if (!currency || others.length > 0) return undefined;
  const sum = selections.reduce((total, { denomination, quantity }) => total + denomination.unitPrice * quantity, 0);
  return { amount: roundToCurrency(sum, currency), currency };
}

/** How many of each amount the person wants, by the amounts' keys. */
export function useGiftCardDenominations(denominations: readonly GiftCardDenomination[], maxItems: number) {
  const [quantities, setQuantities] = useState<Quantities>(new Map());
  return useMemo(() => {
    const change = (key: string, by: 1 | -1) =>
      // Presses may come faster than the screen is drawn.
      setQuantities((known) => {
        const next = (known.get(key) ?? 0) + by;
        const isFull = select(denominations, known).totalItems >= maxItems;
        return next < 0 || (by > 0 && isFull) ? known : new Map(known).set(key, next);
      });
    return {
      quantities,
      ...select(denominations, quantities),
      increment: (key: string) => change(key, 1),
      decrement: (key: string) => change(key, -1),
      clear: () => setQuantities(new Map()),
    };
  }, [denominations, quantities, maxItems]);
}
