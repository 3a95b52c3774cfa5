export type AppPhase = 'active' | 'inactive' | 'background';

export interface AppState {
  readonly current: AppPhase;
  /** Returns the unsubscribe function. */
  watch(listener: (phase: AppPhase) => void): () => void;
}
