type PictureOrigin = 'camera' | 'library';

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

export interface ChosenVideo extends ChosenPicture {
  /** "video/mp4"; of a picture among them, "image/…". */
  readonly type: string;
}

export interface PictureChooser {
  /** Null when the person took or chose none. The camera needs its permission first. */
  choose(origin: PictureOrigin, wishes?: PictureWishes): Promise<ChosenPicture | null>;
  /** From the library; empty when the person chose none. */
  chooseSeveral(limit: number, wishes?: PictureWishes): Promise<readonly ChosenPicture[]>;
  /**
   * As they are, however long; a camera takes one. Empty when the person took or chose none. From the library pictures
   * may come as well.
   */
  chooseVideos(origin: PictureOrigin, limit: number, withPictures?: boolean): Promise<readonly ChosenVideo[]>;
}
