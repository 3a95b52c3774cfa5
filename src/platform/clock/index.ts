import type { Clock } from './types';

/** Taken before anyone corrects the process-wide clock by the server's. */
const readDeviceClock = Date.now;

export const clock: Clock = {
  monotonic: () => performance.now(),
  deviceNow: () => readDeviceClock(),
  nextTurn: (work) => {
    // Not an immediate: here that one still runs before touches and frames get their turn.
    const handle = setTimeout(work, 0);
    return () => clearTimeout(handle);
  },
  nextFrame: (work) => {
    const handle = requestAnimationFrame(() => work());
    return () => cancelAnimationFrame(handle);
  },
  whenIdle: (work) => {
    const handle = requestIdleCallback(() => work());
    return () => cancelIdleCallback(handle);
  },
};
