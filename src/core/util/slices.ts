import { appState } from '@/platform/appState';
import { clock } from '@/platform/clock';
import { whenIdle } from './idle';

interface Pace {
  /** How long a part takes. */
  readonly slice: number;
  readonly pause: (goOn: () => void) => unknown;
}

/** Leaves half of a frame to the drawing. */
const STEADY: Pace = { slice: 8, pause: clock.nextTurn };

/** A touch that comes meanwhile hardly waits. In the background no idle time comes, nor a timer. */
const IDLE: Pace = {
  slice: 3,
  pause: (goOn) => (appState.current === 'active' ? whenIdle(goOn) : clock.nextTurn(goOn)),
};

async function inSlices<T>(
  { slice, pause }: Pace,
  items: Iterable<T>,
  work: (item: T) => void,
  signal?: AbortSignal,
): Promise<boolean> {
  let end = clock.monotonic() + slice;
  for (const item of items) {
    if (clock.monotonic() >= end) {
      await new Promise<void>((resolve) => void pause(resolve));
      end = clock.monotonic() + slice;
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
  inSlices(STEADY, items, work, signal);

/** The same for what nobody waits for: it makes way for touches and drawings. */
export const forEachWhenIdle = <T>(items: Iterable<T>, work: (item: T) => void, signal?: AbortSignal) =>
  inSlices(IDLE, items, work, signal);
