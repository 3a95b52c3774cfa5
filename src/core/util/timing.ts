import { clock } from '@/platform/clock';

/** Ends early, and without a failure, when `signal` says that nobody waits any more. */
export function delay(ms: number, signal?: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    const end = (): void => {
      clearTimeout(timer);
      signal?.removeEventListener('abort', end);
      resolve();
    };
    const timer = setTimeout(end, ms);
    if (signal?.aborted) end();
    else signal?.addEventListener('abort', end);
  });
}

/** False when the time was up first; the work goes on unobserved. Fails when the work does. */
export async function isDoneWithin(ms: number, work: Promise<unknown>): Promise<boolean> {
  const timer = new AbortController();
  const timeUp = delay(ms, timer.signal).then(() => false);
  try {
    return await Promise.race([work.then(() => true), timeUp]);
  } finally {
    timer.abort();
  }
}

export interface Debounced<Arguments extends unknown[]> {
  (...args: Arguments): void;
  /** Drops a pending call. */
  cancel(): void;
}

/** Runs `work` once, with the latest arguments, when no further call has come for `wait` milliseconds. */
export function debounce<Arguments extends unknown[]>(
  work: (...args: Arguments) => void,
  wait: number,
): Debounced<Arguments> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const debounced = (...args: Arguments): void => {
    clearTimeout(timer);
    timer = setTimeout(() => work(...args), wait);
  };
  return Object.assign(debounced, { cancel: () => clearTimeout(timer) });
}

/** Runs `work` one at a time. Whoever asks during a run causes one more after it, which finds what is new by then. */
export function oneAtATime(work: () => Promise<void>): () => Promise<void> {
  let isWanted = false;
  let running: Promise<void> | null = null;
  const run = async (): Promise<void> => {
    try {
      while (isWanted) {
        isWanted = false;
        await work();
      }
    } finally {
      running = null;
    }
  };
  return () => {
    isWanted = true;
    running ??= run();
    return running;
  };
}

/**
 * Aborts by itself: a request made with it then fails with an "AbortError", as one does that somebody gives up. Phones
 * know no `AbortSignal.timeout`, and no reason of a signal either.
 */
export function createTimeoutSignal(ms: number): AbortSignal {
  const controller = new AbortController();
  setTimeout(() => controller.abort(), ms);
  return controller.signal;
}

/** May never come while nothing is shown. */
export const nextFrame = (): Promise<void> => new Promise((resolve) => void clock.nextFrame(resolve));

/** Runs `work` once the app thread has finished its interactions and animations. */
export function deferIdle(work: () => void): void {
  clock.whenIdle(work);
}
