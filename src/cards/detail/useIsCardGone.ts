import { useState } from 'react';
import { hasEnded } from '@/cards/presentation/cardStep';
import type { Card } from '@/data/records/cards/card';

/** Whether the screen of a card has nothing to show: the card was deleted or taken back elsewhere. */
export function useIsCardGone(card: Card | null): boolean {
  // One that had ended before can still be looked at.
  const isOver = card && hasEnded(card);
  const [wasOver, setWasOver] = useState(isOver);
  if (wasOver === null && isOver !== null) setWasOver(isOver);

  return card === null || card.deletedAt !== null || (isOver === true && wasOver === false);
}
