/** The thread that moves what is drawn, frame by frame. */
export interface UIThread {
  /** `work` is a worklet. Calls are carried out in their order. */
  run<Args extends unknown[]>(work: (...args: Args) => void, ...args: Args): void;
  /** Tells when that thread can show what a component has just drawn; returns the cancel function. */
  whenDrawn(tell: () => void): () => void;
}
