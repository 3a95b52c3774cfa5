/** One piece of work at a time on a screen, whose outcome is shown for a moment before the next may begin. */
import { useCallback, useRef, useState } from 'react';

/** Long enough to be read. */
const SHOWN_MS = 1500;

interface Run<Result> {
  readonly text: string;
  readonly result?: Result;
}

export function useLoading<Result>() {
  const [run, setRun] = useState<Run<Result> | null>(null);
  /** Ahead of what is drawn: a second tap comes before that. */
  const latest = useRef(run);
  const change = useCallback((next: Run<Result> | null) => {
    latest.current = next;
    setRun(next);
  }, []);

  const startLoading = useCallback(
    (text = '') => {
      if (!latest.current || latest.current.result !== undefined) change({ text });
    },
    [change],
  );
  const endLoadingWithDelay = useCallback(
    (result: Result, onEnd?: () => void, delay = SHOWN_MS) => {
      const { current } = latest;
      if (!current || current.result !== undefined || result === undefined) return;
      const completed = { ...current, result };
      change(completed);
      setTimeout(() => {
        // Another piece of work may have begun meanwhile.
        if (latest.current === completed) change(null);
        onEnd?.();
      }, delay);
    },
    [change],
  );

  const isCompleted = run?.result !== undefined;
  const isActive = run !== null && !isCompleted;
  return {
    startLoading,
    endLoadingWithDelay,
    isActive,
    isCompleted,
    canStartNew: !isActive,
    loading: isCompleted ? run : undefined,
  };
}
