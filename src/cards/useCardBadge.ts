/** No screen uses this yet: the wallet counts for all its cards in `list/data/useCardBadges.ts`. */
import { useBuilt } from '@/core/util/useBuilt';
import { useCard } from '@/data/hooks/cards';
import { useFindable } from '@/widgets/findable';
import { type CardBadgeCounts, emptyBadgeCounts } from './presentation/cardBadges';
import { useOptimizedCardsBadges } from './presentation/useOptimizedCardsBadges';

/** How much waits on one card. Lists count all their cards at once. */
export function useCardBadge(cardId: string): CardBadgeCounts {
  const cardIds = useBuilt([cardId], () => [cardId]);
  const counts = useOptimizedCardsBadges(cardIds, useFindable('open')).get(cardId);
  const isThere = useCard(cardId, ['id']) !== null;
  return isThere && counts ? counts : emptyBadgeCounts(cardId);
}
