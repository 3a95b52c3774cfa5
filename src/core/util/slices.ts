import { clock } from '@/platform/clock';

/** Leaves half of a frame to the drawing. */
const SLICE_MS = 8;

/**
 * Long work on the application's thread in parts short enough that frames are drawn between them.
 * False when the signal ended it early.
 */
export async function forEachInSlices<T>(
  items: Iterable<T>,
  work: (item: T) => void,
  signal?: AbortSignal,
): Promise<boolean> {
  let end = clock.monotonic() + SLICE_MS;
  for (const item of items) {
    if (clock.monotonic() >= end) {
      await new Promise<void>((resolve) => void clock.nextTurn(resolve));
      end = clock.monotonic() + SLICE_MS;
    }
    if (signal?.aborted) return false;
    work(item);
  }
  return !signal?.aborted;
}
