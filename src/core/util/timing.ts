import { clock } from '@/platform/clock';

export function delay(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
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

/** Aborts by itself. Not `AbortSignal.timeout`: callers expect the failure to be an "AbortError". */
export function createTimeoutSignal(ms: number): AbortSignal {
  const controller = new AbortController();
  setTimeout(() => controller.abort(), ms);
  return controller.signal;
}

/** Runs `work` once the app thread has finished its interactions and animations. */
export function deferIdle(work: () => void): void {
  clock.whenIdle(work);
}
