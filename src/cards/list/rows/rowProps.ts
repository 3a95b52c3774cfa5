import type { CardListItem } from '../data/projection';
import type { CardListBadge } from '../data/useCardBadges';
import type { DeletionSlide } from './useDeletionSlide';

export interface CardRowProps extends DeletionSlide {
  readonly item: CardListItem;
  readonly badge: CardListBadge;
  readonly onLongPress: (cardId: string) => void;
}
