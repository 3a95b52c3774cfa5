export type UncaughtHandler = (error: unknown, isFatal?: boolean) => void;
export type RejectionHandler = (reason: unknown) => void;

/** Errors that nobody caught. Whoever installs a handler puts the former one back when done. */
export interface Uncaught {
  getErrorHandler(): UncaughtHandler | undefined;
  setErrorHandler(handler: UncaughtHandler | undefined): void;
  getRejectionHandler(): RejectionHandler | undefined;
  setRejectionHandler(handler: RejectionHandler | undefined): void;
}
