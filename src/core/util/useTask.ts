import { useCallback, useEffect, useRef, useState } from 'react';
import { messageOf } from '@/core/errors/caught';
import type { Logger } from '@/core/log/logger';

/** What a hook does for a screen: whether it is at work, and why it last failed. Nothing is thrown at the screen. */
export function useTask(log: Logger) {
  const [isLoading, setLoading] = useState(false);
  const [error, setError] = useState<string | null>(null);

  const fail = useCallback(
    (failure: string, cause: unknown, text = messageOf(cause)): void => {
      log.warn(failure, {}, cause);
      setError(text);
    },
    [log],
  );

  const run = useCallback(
    async (failure: string, work: () => Promise<void>): Promise<void> => {
      setLoading(true);
      setError(null);
      try {
        await work();
      } catch (cause) {
        fail(failure, cause);
      } finally {
        setLoading(false);
      }
    },
    [fail],
  );

  return { isLoading, error, run, fail };
}

/** Gives those who were asked for a refresh by event the time to do it. */
const REFRESH_MS = 100;

/** Puts off a load for a moment; it is dropped when the screen goes. */
export function useLater(load: () => Promise<void>): () => void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  return useCallback(() => {
    clearTimeout(timer.current);
    timer.current = setTimeout(load, REFRESH_MS);
  }, [load]);
}
