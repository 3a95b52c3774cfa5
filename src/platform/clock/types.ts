export interface Clock {
  /** Milliseconds since some fixed moment; never steps back, unlike the wall clock. */
  monotonic(): number;
  /** The device's own wall clock, also while the process-wide one is corrected by the server's. */
  deviceNow(): number;
  /** Runs on the next turn of the event loop; returns the cancel function. */
  nextTurn(work: () => void): () => void;
  /** Runs before the next frame is drawn, which may be never while nothing is shown; returns the cancel function. */
  nextFrame(work: () => void): () => void;
  /** Runs when the application thread has nothing else to do; returns the cancel function. */
  whenIdle(work: () => void): () => void;
}
