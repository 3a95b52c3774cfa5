/** The pictures that the phone keeps once it has loaded them. */
export interface ImageCache {
  /** Loads a picture before it is shown. False when it could not be loaded; never fails. */
  prefetch(url: string): Promise<boolean>;
}
