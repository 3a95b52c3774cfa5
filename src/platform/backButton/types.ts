/** The system's way back: the phone's back button or gesture, the browser's, Escape on a keyboard. */
export interface BackButton {
  /**
   * Asked newest first; the first listener that answers true has handled the press. Returns the
   * unsubscribe function.
   */
  watch(listener: () => boolean): () => void;
}
