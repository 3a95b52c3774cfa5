import { useState } from 'react';
import { Events } from '@/core/events/catalogue';
import { useConditionalEventSubscription } from '@/core/events/hooks';
import { hasSynchronised } from '@/data/database/syncCursors';

/** True from an empty start until the first synchronisation of cards has ended, however it ended. */
export function useCardListBootstrap(initialCardCount: number): boolean {
  const [isLoading, setLoading] = useState(() => initialCardCount === 0 && !hasSynchronised('Card'));
  useConditionalEventSubscription(
    Events.SYNC_MODEL_COMPLETED,
    ({ models }) => {
      if (models.includes('Card')) setLoading(false);
    },
    isLoading,
  );
  return isLoading;
}
