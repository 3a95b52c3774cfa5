/**
 * How long a picture is good under its link: for good, or for as long as the server says, because
 * another may come to stand there.
 */
export type CacheProfile = 'immutable' | 'web';

export interface ImageRequest {
  readonly headers?: Readonly<Record<string, string>>;
  /** "immutable" when absent. */
  readonly profile?: CacheProfile;
}

/** The pictures that the phone keeps once it has loaded them. */
export interface ImageCache {
  /** Forgets all pictures: some of them are a person's own. */
  clear(): Promise<void>;
  /** Loads a picture before it is shown. False when it could not be loaded; never fails. */
  prefetch(url: string, request?: ImageRequest): Promise<boolean>;
  /** The link under which the picture is kept and to be loaded now. */
  linkOf(url: string, profile: CacheProfile): string;
  /** Asks the server, when its time has come, whether another picture stands there; tells listeners if so. */
  refresh(url: string, headers?: ImageRequest['headers']): Promise<void>;
  /** Calls back whenever `linkOf` has another answer for any link. Returns the unsubscribe function. */
  watchLinks(listener: () => void): () => void;
  /**
   * The HTTP status that the link answers with, for a picture that failed: only Android says it by
   * itself. Nothing when nobody answers.
   */
  readStatus(url: string, headers?: ImageRequest['headers']): Promise<number | undefined>;
}
