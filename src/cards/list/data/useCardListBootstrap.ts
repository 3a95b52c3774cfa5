import { useArrival } from '@/cards/services/useArrival';

/** Tells whether the person's cards have come to this phone, or why the wallet is empty. */
export const useCardListBootstrap = (initialCardCount: number, onCardSyncCompleted?: () => void) =>
  useArrival('Card', initialCardCount > 0, onCardSyncCompleted);
