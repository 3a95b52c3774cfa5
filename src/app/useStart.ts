import { useCallback, useEffect, useRef, useState } from 'react';
import { Lifetime } from './services/lifetime';

interface Progress<Outcome> {
  readonly outcome: Outcome | null;
  readonly hasFailed: boolean;
}

const STARTING = { outcome: null, hasFailed: false };

/**
 * Starts a mode when its shell is first shown, and again when the person asks after a failure.
 * What a start has begun ends with its lifetime: at the next try or with the shell.
 */
export function useStart<Outcome>(
  start: (lifetime: Lifetime) => Promise<Outcome>,
): Progress<Outcome> & { readonly retry: () => void } {
  const [progress, setProgress] = useState<Progress<Outcome>>(STARTING);
  const [firstStart] = useState(() => start);
  const current = useRef<Lifetime>(null);

  const run = useCallback(async () => {
    void current.current?.end();
    const lifetime = new Lifetime();
    current.current = lifetime;
    const show = (next: Progress<Outcome>): void => {
      if (!lifetime.isOver) setProgress(next);
    };
    show(STARTING);
    try {
      show({ outcome: await firstStart(lifetime), hasFailed: false });
    } catch {
      show({ outcome: null, hasFailed: true });
    }
  }, [firstStart]);

  useEffect(() => {
    void run();
    return () => void current.current?.end();
  }, [run]);

  return { ...progress, retry: run };
}
