/** How the work of synchronisation shares the one application thread with the screens. */
import { clock } from '@/platform/clock';

/** Runs on a later turn of the event loop, after everything that waits for this one. */
export function deferSyncWork(work: () => void): void {
  clock.nextTurn(work);
}

export function nextSyncTick(): Promise<void> {
  return new Promise(deferSyncWork);
}

/** For what a synchronisation leaves to be done: it neither waits for that nor fails with it. */
export function inBackground(work: () => Promise<unknown>): void {
  deferSyncWork(() => void work().catch(() => undefined));
}

let lastSlice: Promise<void> = Promise.resolve();

/**
 * Resolves when the caller may work for a moment. Models are synchronised side by side, and each
 * turn of the event loop takes the work of one of them only.
 */
export function nextSlice(): Promise<void> {
  lastSlice = lastSlice.then(nextSyncTick);
  return lastSlice;
}

export function splitIntoBatches<T>(items: readonly T[], size: number): T[][] {
  const count = Math.ceil(items.length / size);
  return Array.from({ length: count }, (_, index) => items.slice(index * size, (index + 1) * size));
}
