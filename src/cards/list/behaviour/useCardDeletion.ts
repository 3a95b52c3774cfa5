import { useCallback, useEffect, useRef, useState } from 'react';
import { clock } from '@/platform/clock';
import { type DeletionRequest, deleteCard, showDeletionsIn } from './deletionRequests';

/** The list has just come back to the front: people see it before a row moves. */
const START_MS = 80;
/** A row that was scrolled away or drawn anew never tells that it has slid out. */
const LONGEST_SLIDE_MS = 440;

const NONE: ReadonlySet<string> = new Set();

/**
 * Carries out the deletions that were confirmed on other screens, each once. `onBeforeDelete` runs
 * right before the card leaves the list.
 */
export function useCardDeletion(onBeforeDelete: () => void) {
  const pending = useRef<DeletionRequest | null>(null);
  const timers = useRef<ReadonlyArray<() => void>>([]);
  const isMounted = useRef(true);
  const [deletingCardId, setDeletingCardId] = useState<string | null>(null);
  const [excludedIds, setExcludedIds] = useState(NONE);
  /** Cards that came back: their rows may still stand where they slid to. */
  const [returns, setReturns] = useState(0);

  const finish = useCallback(() => {
    const request = pending.current;
    if (!request) return;
    pending.current = null;
    for (const cancel of timers.current) cancel();
    timers.current = [];
    // At a sign-out there is no next frame before the last upload.
    if (!isMounted.current) return void deleteCard(request);

    const { cardId } = request;
    onBeforeDelete();
    setDeletingCardId(null);
    setExcludedIds((ids) => new Set([...ids, cardId]));
    clock.nextTurn(async () => {
      if (!(await deleteCard(request))) setReturns((count) => count + 1);
      setExcludedIds((ids) => new Set([...ids].filter((id) => id !== cardId)));
    });
  }, [onBeforeDelete]);

  const latestFinish = useRef(finish);
  latestFinish.current = finish;
  useEffect(() => {
    isMounted.current = true;
    const leave = showDeletionsIn((request) => {
      latestFinish.current();
      pending.current = request;
    });
    return () => {
      leave();
      isMounted.current = false;
      latestFinish.current();
    };
  }, []);

  /** For when the list is in front and at rest. */
  const triggerDeletionAnimation = useCallback((): boolean => {
    if (!pending.current) return false;
    if (timers.current.length > 0) return true;
    const start = setTimeout(() => setDeletingCardId(pending.current?.cardId ?? null), START_MS);
    const end = setTimeout(() => latestFinish.current(), LONGEST_SLIDE_MS);
    timers.current = [() => clearTimeout(start), () => clearTimeout(end)];
    return true;
  }, []);

  return { deletingCardId, excludedIds, returns, triggerDeletionAnimation, handleDeleteAnimationComplete: finish };
}
