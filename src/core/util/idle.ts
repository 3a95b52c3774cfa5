/** Work that waits until what is seen is drawn. */
import { useEffect, useState } from 'react';
import { appState } from '@/platform/appState';
import { clock } from '@/platform/clock';

/** On a busy phone idle time may never come. */
const LONGEST_WAIT_MS = 800;

export function whenIdle(work: () => void): () => void {
  const once = () => {
    cancel();
    work();
  };
  const cancelIdle = clock.whenIdle(once);
  const timeout = setTimeout(once, LONGEST_WAIT_MS);
  // Nothing is drawn any more that it could hold up, and a phone's timers rest from then on.
  const unwatch = appState.watch((phase) => phase === 'background' && once());
  const cancel = () => {
    cancelIdle();
    clearTimeout(timeout);
    unwatch();
  };
  return cancel;
}

/** False until the first drawing is done; true from the start for what needn't wait. */
export function useAfterDrawing(mustWait: boolean): boolean {
  const [isDrawn, setDrawn] = useState(!mustWait);
  useEffect(() => (isDrawn ? undefined : whenIdle(() => setDrawn(true))), [isDrawn]);
  return isDrawn;
}
