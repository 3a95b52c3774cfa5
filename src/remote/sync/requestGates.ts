/** Keep bursts of requests from becoming bursts of synchronisations. */
import { type Debounced, debounce } from '@/core/util/timing';
import { clock } from '@/platform/clock';

/** Runs a request at once and drops those that come within `wait` milliseconds of the last run. */
export function atMostEvery(wait: number, work: () => void): () => void {
  let lastRun = Number.NEGATIVE_INFINITY;
  return () => {
    const now = clock.monotonic();
    if (now - lastRun < wait) return;
    lastRun = now;
    work();
  };
}

/** Runs the first request of a burst at once, and those that follow it together when the burst is over. */
export function firstAndLast(wait: number, work: () => void): Debounced<[]> {
  let isOpen = false;
  let isDue = false;
  const close = debounce(() => {
    isOpen = false;
    if (isDue) work();
  }, wait);
  const request = (): void => {
    isDue = isOpen;
    isOpen = true;
    close();
    if (!isDue) work();
  };
  const cancel = (): void => {
    isOpen = false;
    close.cancel();
  };
  return Object.assign(request, { cancel });
}
