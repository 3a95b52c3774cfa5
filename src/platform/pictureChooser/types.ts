export type PictureOrigin = 'camera' | 'library';

export interface ChosenPicture {
  /** A file of the app's own, which stays until the app deletes it. */
  readonly uri: string;
  /** In pixels. */
  readonly width: number;
  readonly height: number;
}

export interface PictureChooser {
  /** Null when the person took or chose none. The camera needs its permission first. */
  choose(origin: PictureOrigin): Promise<ChosenPicture | null>;
}
