import { inBrowser } from '../host';
import type { RejectionHandler, Uncaught, UncaughtHandler } from './types';

let errorHandler: UncaughtHandler | undefined;
let rejectionHandler: RejectionHandler | undefined;

// Node's own hooks stay alone: a test runner needs them to see a failing test.
if (inBrowser) {
  window.addEventListener('error', (event) => errorHandler?.(event.error ?? event.message, false));
  window.addEventListener('unhandledrejection', (event) => rejectionHandler?.(event.reason));
}

export const uncaught: Uncaught = {
  getErrorHandler: () => errorHandler,
  setErrorHandler: (handler) => {
    errorHandler = handler;
  },
  getRejectionHandler: () => rejectionHandler,
  setRejectionHandler: (handler) => {
    rejectionHandler = handler;
  },
};
