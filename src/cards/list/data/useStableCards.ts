import { useCallback, useReducer, useRef } from 'react';

/**
 * Keeps rows from jumping under the finger: while the list is held, cards neither come nor go nor
 * change places. News of the cards themselves, such as a balance, shows at once.
 *
 * Another `resetKey` shows the list as it is, held or not.
 */
export function useStableCards<Card extends { readonly id: string }>(cards: readonly Card[], resetKey: string) {
  const isHeld = useRef(false);
  const shown = useRef({ cards, resetKey });
  const given = useRef(cards);
  given.current = cards;
  const [, redraw] = useReducer((count: number) => count + 1, 0);

  const isFree = !isHeld.current || shown.current.resetKey !== resetKey || isSameOrder(shown.current.cards, cards);
  if (isFree && (shown.current.cards !== cards || shown.current.resetKey !== resetKey)) {
    shown.current = { cards, resetKey };
  }

  const hold = useCallback(() => {
    isHeld.current = true;
  }, []);
  const applyPendingCards = useCallback(() => {
    isHeld.current = false;
    if (shown.current.cards !== given.current) redraw();
  }, []);
  return { cards: shown.current.cards, hold, applyPendingCards };
}

type Cards = ReadonlyArray<{ readonly id: string }>;

const isSameOrder = (one: Cards, other: Cards): boolean =>
  one.length === other.length && one.every(({ id }, index) => id === other[index]?.id);
