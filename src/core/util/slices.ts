import { appState } from '@/platform/appState';
import { clock } from '@/platform/clock';
import { whenIdle } from './idle';

/** Leaves half of a frame to the drawing. */
const SLICE_MS = 8;

type Pause = (goOn: () => void) => unknown;

/** For what nobody waits for. In the background no idle time comes, nor a timer. */
const untilIdle: Pause = (goOn) => (appState.current === 'active' ? whenIdle(goOn) : clock.nextTurn(goOn));

async function inSlices<T>(
  pause: Pause,
  items: Iterable<T>,
  work: (item: T) => void,
  signal?: AbortSignal,
): Promise<boolean> {
  let end = clock.monotonic() + SLICE_MS;
  for (const item of items) {
    if (clock.monotonic() >= end) {
      await new Promise<void>((resolve) => void pause(resolve));
      end = clock.monotonic() + SLICE_MS;
    }
    if (signal?.aborted) return false;
    work(item);
  }
  return !signal?.aborted;
}

/**
 * Long work on the application's thread in parts short enough that frames are drawn between them.
 * False when the signal ended it early.
 */
export const forEachInSlices = <T>(items: Iterable<T>, work: (item: T) => void, signal?: AbortSignal) =>
  inSlices(clock.nextTurn, items, work, signal);

/** The same for what nobody waits for: it makes way for touches and drawings. */
export const forEachWhenIdle = <T>(items: Iterable<T>, work: (item: T) => void, signal?: AbortSignal) =>
  inSlices(untilIdle, items, work, signal);
