import { useCallback, useReducer, useRef } from 'react';

/** Who keeps the rows in their places: each lets go of them for itself alone. */
export type HoldReason = 'touch' | 'deletion' | 'landing';

/**
 * Keeps rows from jumping under the finger: while anybody holds the list, cards neither come nor go nor
 * change places. News of the cards themselves, such as a balance, shows at once.
 *
 * Another `resetKey` shows the list as it is, held or not.
 */
export function useStableCards<Card extends { readonly id: string }>(cards: readonly Card[], resetKey: string) {
  const holds = useRef(new Set<HoldReason>());
  const shown = useRef({ cards, resetKey });
  const given = useRef(cards);
  given.current = cards;
  const [, redraw] = useReducer((count: number) => count + 1, 0);

  const isFree =
    holds.current.size === 0 || shown.current.resetKey !== resetKey || isSameOrder(shown.current.cards, cards);
  if (isFree && (shown.current.cards !== cards || shown.current.resetKey !== resetKey)) {
    shown.current = { cards, resetKey };
  }

  const hold = useCallback((reason: HoldReason) => void holds.current.add(reason), []);
  /** Without a reason for everybody, when what they hold it for is over. */
  const release = useCallback((reason?: HoldReason) => {
    if (reason) holds.current.delete(reason);
    else holds.current.clear();
    if (holds.current.size === 0 && shown.current.cards !== given.current) redraw();
  }, []);
  return { cards: shown.current.cards, hold, release };
}

type Cards = ReadonlyArray<{ readonly id: string }>;

const isSameOrder = (one: Cards, other: Cards): boolean =>
  one.length === other.length && one.every(({ id }, index) => id === other[index]?.id);
