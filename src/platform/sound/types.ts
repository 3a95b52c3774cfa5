export interface Sound {
  /** Settles when the sound has ended; false when it could not be played. */
  play(): Promise<boolean>;
  release(): void;
}

/** Loads a shipped sound (an asset module). Sounds mix with what other apps play. */
export type LoadSound = (asset: number | string) => Promise<Sound>;
