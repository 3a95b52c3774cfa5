import { useEffect, useState } from 'react';
import { hasEnded } from '@/cards/presentation/cardStep';
import { logger } from '@/core/log/logger';
import type { Card } from '@/data/records/cards/card';
import { getSyncEngine } from '@/remote/sync/models/models';

const log = logger('useIsCardGone');
/** Then the list says more than a card without a face. */
const LONGEST_WAIT_MS = 5000;

/**
 * Whether the screen of a card has nothing to show: the card was deleted or taken back elsewhere, or a link
 * has named one that nobody knows. One that just hasn't come to this phone yet is fetched, and waited for.
 */
export function useIsCardGone(cardId: string, card: Card | null): boolean {
  const [isAwaited, setAwaited] = useState(card === null);
  useEffect(() => {
    if (!isAwaited) return;
    const giveUp = () => setAwaited(false);
    const timer = setTimeout(giveUp, LONGEST_WAIT_MS);
    fetchCard(cardId).then(giveUp, giveUp);
    return () => clearTimeout(timer);
  }, [cardId, isAwaited]);

  // One that had ended before can still be looked at.
  const isOver = card && hasEnded(card);
  const [wasOver, setWasOver] = useState(isOver);
  if (wasOver === null && isOver !== null) setWasOver(isOver);

  return card === null ? !isAwaited : card.deletedAt !== null || (isOver === true && wasOver === false);
}

async function fetchCard(cardId: string): Promise<void> {
  const { appError } = await getSyncEngine().fetch('Card', [cardId]);
  if (appError) log.info('A card that a link has named did not come', { cardId, code: appError.code });
}
