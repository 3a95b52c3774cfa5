import type { Clock } from './types';

/** Taken before anyone corrects the process-wide clock by the server's. */
const readDeviceClock = Date.now;

export const clock: Clock = {
  monotonic: () => performance.now(),
  deviceNow: () => readDeviceClock(),
  nextTurn: (work) => {
    const handle = setImmediate(work);
    return () => clearImmediate(handle);
  },
  whenIdle: (work) => {
    const handle = requestIdleCallback(() => work());
    return () => cancelIdleCallback(handle);
  },
};
