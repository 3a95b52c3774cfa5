export type PictureOrigin = 'camera' | 'library';

export interface ChosenPicture {
  /** A file of the app's own, which stays until the app deletes it. */
  readonly uri: string;
  /** In pixels. */
  readonly width: number;
  readonly height: number;
}

export interface PictureWishes {
  /** Larger pictures are made smaller, in their own shape; in pixels. */
  readonly maxWidth?: number;
  readonly maxHeight?: number;
  /** Of the file, from 0 to 1. */
  readonly quality?: number;
  readonly camera?: 'front' | 'back';
}

export interface PictureChooser {
  /** Null when the person took or chose none. The camera needs its permission first. */
  choose(origin: PictureOrigin, wishes?: PictureWishes): Promise<ChosenPicture | null>;
  /** From the library; empty when the person chose none. */
  chooseSeveral(limit: number, wishes?: PictureWishes): Promise<readonly ChosenPicture[]>;
}
