/** The phone's own collection of photos. Choosing out of it is the picture chooser's. */
export interface Gallery {
  /** Adds a picture or a video of the app's files; false when the person doesn't allow it. */
  save(uri: string): Promise<boolean>;
}
