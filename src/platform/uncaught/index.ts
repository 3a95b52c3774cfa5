import { crashService } from '../crash';
import type { RejectionHandler, Uncaught } from './types';

/** What the script engine offers to follow rejected promises that nobody handles. */
interface RejectionTracking {
  enablePromiseRejectionTracker?: (options: {
    allRejections: boolean;
    onUnhandled: (id: number, reason: unknown) => void;
  }) => void;
}

const engine: RejectionTracking | null = typeof HermesInternal === 'undefined' ? null : HermesInternal;

/**
 * The engine has room for one follower and doesn't tell who it was. Ours takes the place of the
 * crash service's, which would never hear of these failures again.
 */
let rejectionHandler: RejectionHandler | undefined = (reason) => {
  if (crashService.isStarted) crashService.notify(reason);
};
let isTracking = false;

export const uncaught: Uncaught = {
  getErrorHandler: () => ErrorUtils.getGlobalHandler(),
  // As it is, not wrapped: what is put back at the end of each mode would grow by a layer each time.
  setErrorHandler: (handler) => ErrorUtils.setGlobalHandler(handler ?? (() => undefined)),
  getRejectionHandler: () => rejectionHandler,
  setRejectionHandler: (handler) => {
    rejectionHandler = handler;
    if (isTracking || !handler) return;
    isTracking = true;
    engine?.enablePromiseRejectionTracker?.({
      allRejections: true,
      onUnhandled: (_id, reason) => rejectionHandler?.(reason),
    });
  },
};
