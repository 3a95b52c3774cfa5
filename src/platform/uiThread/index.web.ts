import type { UIThread } from './types';

/** A browser has one thread for everything, on which each frame that nobody has to wait for counts. */
export const uiThread: UIThread = {
  run: (work, ...args) => work(...args),
  whenDrawn: (tell) => {
    tell();
    return () => undefined;
  },
};
