import { appState } from '../appState';
import type { Clock } from './types';

/** Taken before anyone corrects the process-wide clock by the server's. */
const readDeviceClock = Date.now;

/** Android's timers rest while the app is not in front, also those that have begun, and an immediate still runs then. */
const turns = new Set<() => void>();
appState.watch((phase) => {
  if (phase !== 'active') for (const turn of turns) setImmediate(turn);
});

function nextTurn(work: () => void): () => void {
  const turn = (): void => {
    if (cancel()) work();
  };
  const cancel = (): boolean => {
    clearTimeout(handle);
    return turns.delete(turn);
  };
  turns.add(turn);
  // Not an immediate in front: there it runs before touches and frames get their turn.
  const handle = setTimeout(turn, 0);
  if (appState.current !== 'active') setImmediate(turn);
  return cancel;
}

export const clock: Clock = {
  monotonic: () => performance.now(),
  deviceNow: () => readDeviceClock(),
  nextTurn,
  nextFrame: (work) => {
    const handle = requestAnimationFrame(() => work());
    return () => cancelAnimationFrame(handle);
  },
  whenIdle: (work) => {
    const handle = requestIdleCallback(() => work());
    return () => cancelIdleCallback(handle);
  },
};
