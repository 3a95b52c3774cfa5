export interface ScreenBrightness {
  /** Brings the screen to a level from 0 to 1, for as long as the app is in front or until `restore`. */
  raise(level: number, durationMs: number): void;
  /**
   * Back to the brightness before the first `raise`. The start of the app calls it too: on some
   * phones the level outlives an app that was killed while it showed a code.
   */
  restore(durationMs: number): void;
}
