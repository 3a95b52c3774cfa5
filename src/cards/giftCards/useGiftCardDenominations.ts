import { useMemo, useState } from 'react';
import type { GiftCardDenomination } from './denominations';
import type { DenominationSelection } from './giftCardSale';

type Quantities = ReadonlyMap<string, number>;

const totalOf = (quantities: Quantities): number => [...quantities.values()].reduce((sum, count) => sum + count, 0);

function change(quantities: Quantities, key: string, by: 1 | -1, limit: number): Quantities {
  const next = (quantities.get(key) ?? 0) + by;
  if (next < 0 || (by > 0 && totalOf(quantities) >= limit)) return quantities;
  return new Map(quantities).set(key, next);
}

/** How many of each amount the person wants, by the amounts' keys. */
export function useGiftCardDenominations(denominations: readonly GiftCardDenomination[], maxItems: number) {
  const [quantities, setQuantities] = useState<Quantities>(new Map());
  return useMemo(() => {
    const activeSelections = denominations.flatMap((denomination): DenominationSelection[] => {
      const quantity = quantities.get(denomination.key) ?? 0;
      return quantity > 0 ? [{ denomination, quantity }] : [];
    });
    return {
      quantities,
      activeSelections,
      totalItems: activeSelections.reduce((sum, { quantity }) => sum + quantity, 0),
      increment: (key: string) => setQuantities((known) => change(known, key, 1, maxItems)),
      decrement: (key: string) => setQuantities((known) => change(known, key, -1, maxItems)),
      clear: () => setQuantities(new Map()),
    };
  }, [denominations, quantities, maxItems]);
}
