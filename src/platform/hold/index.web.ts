import { Listeners } from '../listeners';
import { onReset } from '../standIns/resets';
import { Hold, type WatchHold } from './types';

/** A browser's window does not turn with the hand; the console and tests turn this one. */
let current: Hold = Hold.PORTRAIT;
const listeners = new Listeners<Hold>();

export const watchHold: WatchHold = (listener) => {
  listener(current);
  return listeners.add(listener);
};

export const holdControls = {
  holdPhone(hold: Hold): void {
    if (hold === current) return;
    current = hold;
    listeners.tell(hold);
  },
  /** Whether anybody keeps the phone's sensor busy. */
  isHoldWatched: (): boolean => !listeners.isEmpty,
};

onReset(() => {
  current = Hold.PORTRAIT;
});
