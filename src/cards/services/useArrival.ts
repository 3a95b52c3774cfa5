import { useCallback, useEffect, useRef, useState } from 'react';
import { Events } from '@/core/events/catalogue';
import { useConditionalEventSubscription } from '@/core/events/hooks';
import { hasSynchronised } from '@/data/database/syncCursors';
import { syncAfresh } from './syncNow';

/** A server that says nothing keeps nobody waiting for longer. */
const LONGEST_WAIT_MS = 10_000;

/**
 * Tells whether the rows of a model have come to this phone. Until they have, an empty list says
 * nothing: they are awaited still, or could not be fetched and may come with a later attempt. `onSynchronised` hears
 * of each attempt until they are there.
 */
export function useArrival(model: 'Card' | 'CardMaster', isThere = false, onSynchronised?: () => void) {
  const [arrival, setArrival] = useState<'complete' | 'awaited' | 'missed'>(() =>
    isThere || hasSynchronised(model) ? 'complete' : 'awaited',
  );
  const tell = useRef(onSynchronised);
  useEffect(() => {
    tell.current = onSynchronised;
  });
  useConditionalEventSubscription(
    Events.SYNC_MODEL_COMPLETED,
    ({ models, success }) => {
      if (!models.includes(model)) return;
      tell.current?.();
      setArrival(success ? 'complete' : 'missed');
    },
    arrival !== 'complete',
  );
  useEffect(() => {
    if (arrival !== 'awaited') return;
    const timer = setTimeout(() => setArrival('missed'), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, [arrival]);

  const retry = useCallback(() => {
    setArrival('awaited');
    void syncAfresh(model);
  }, [model]);
  return { arrival, retry };
}
