import { onReset } from '../standIns/resets';
import type { Clock } from './types';

/** Taken before anyone corrects the process-wide clock by the server's. */
const readDeviceClock = Date.now;
let fixedTime: number | undefined;

function afterTimer(work: () => void): () => void {
  const handle = setTimeout(work, 0);
  return () => clearTimeout(handle);
}

export const clock: Clock = {
  monotonic: () => performance.now(),
  deviceNow: () => fixedTime ?? readDeviceClock(),
  nextTurn: (work) => {
    if (typeof setImmediate !== 'function') return afterTimer(work);
    const handle = setImmediate(work);
    return () => clearImmediate(handle);
  },
  nextFrame: (work) => {
    if (typeof requestAnimationFrame !== 'function') return afterTimer(work);
    const handle = requestAnimationFrame(() => work());
    return () => cancelAnimationFrame(handle);
  },
  whenIdle: (work) => {
    // Node and some browsers cannot tell when they are idle.
    if (typeof requestIdleCallback !== 'function') return afterTimer(work);
    const handle = requestIdleCallback(() => work());
    return () => cancelIdleCallback(handle);
  },
};

export const clockControls = {
  /** Stops the device's own clock at this moment; without one it goes on. */
  setDeviceTime(time?: number): void {
    fixedTime = time;
  },
};

onReset(() => {
  fixedTime = undefined;
});
