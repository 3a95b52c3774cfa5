import { useCallback, useEffect, useRef, useState } from 'react';
import { messageOf } from '@/core/errors/caught';
import { tell } from './acts';

/**
 * What `load` answers, and the way to ask again. Of questions that overlap only the latest counts; a failure is
 * told and leaves what was there. `load` has to stay the same function as long as the question does.
 */
export function useLoaded<T>(load: () => T | Promise<T>): readonly [value: T | undefined, reload: () => Promise<void>] {
  const [value, setValue] = useState<T>();
  const latest = useRef<object | null>(null);

  const reload = useCallback(async () => {
    const turn = {};
    latest.current = turn;
    try {
      const loading = load();
      // What is there at once is shown at once.
      const answer = loading instanceof Promise ? await loading : loading;
      if (latest.current === turn) setValue(() => answer);
    } catch (cause) {
      if (latest.current === turn) tell('Error', messageOf(cause));
    }
  }, [load]);

  useEffect(() => {
    void reload();
    return () => {
      latest.current = null;
    };
  }, [reload]);
  return [value, reload];
}
