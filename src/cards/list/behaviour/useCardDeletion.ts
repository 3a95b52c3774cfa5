import { useCallback, useEffect, useRef, useState } from 'react';
import { appState } from '@/platform/appState';
import { clock } from '@/platform/clock';
import { type DeletionRequest, deleteCard, showDeletionsIn } from './deletionRequests';

/** The list has just come back to the front: people see it before a row moves. */
const START_MS = 80;
/** A row that was scrolled away or drawn anew never tells that it has slid out. */
const LONGEST_SLIDE_MS = 440;

const NONE: ReadonlySet<string> = new Set();

/**
 * Carries out the deletions that were confirmed on other screens, each once. `onBeforeDelete` runs right before the
 * card leaves the list.
 */
export function useCardDeletion(onBeforeDelete?: () => void) {
  const tell = useRef(onBeforeDelete);
  useEffect(() => {
    tell.current = onBeforeDelete;
  });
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

    const { cardId } = request;
    tell.current?.();
    setDeletingCardId(null);
    setExcludedIds((ids) => new Set([...ids, cardId]));
    const remove = async () => {
      if (!(await deleteCard(request))) setReturns((count) => count + 1);
      setExcludedIds((ids) => new Set([...ids].filter((id) => id !== cardId)));
    };
    // At a sign-out there is no next frame before the last upload, and an app that is left may end at once.
    if (isMounted.current && appState.current === 'active') clock.nextTurn(remove);
    else void remove();
  }, []);

  useEffect(() => appState.watch((phase) => phase !== 'active' && finish()), [finish]);

  useEffect(() => {
    isMounted.current = true;
    const leave = showDeletionsIn((request) => {
      finish();
      pending.current = request;
    });
    return () => {
      leave();
      isMounted.current = false;
      finish();
    };
  }, [finish]);

  /** For when the list is in front and at rest. */
  const triggerDeletionAnimation = useCallback(() => {
    if (!pending.current || timers.current.length > 0) return;
    const start = setTimeout(() => setDeletingCardId(pending.current?.cardId ?? null), START_MS);
    const end = setTimeout(finish, LONGEST_SLIDE_MS);
    timers.current = [() => clearTimeout(start), () => clearTimeout(end)];
  }, [finish]);

  return { deletingCardId, excludedIds, returns, triggerDeletionAnimation, handleDeleteAnimationComplete: finish };
}
