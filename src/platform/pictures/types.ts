export interface PictureSize {
  readonly width: number;
  readonly height: number;
}

export interface Drawing {
  /** The address of a picture: a file, or a link. */
  readonly source: string;
  /** Where the new picture is written; its folder must exist. */
  readonly path: string;
  /** Of the new picture, in pixels. */
  readonly size: PictureSize;
  /** The point of the source that lies in the middle of the new picture. */
  readonly centre: { readonly x: number; readonly y: number };
  /** About that point, in radians, clockwise. */
  readonly rotate?: number;
  readonly scale?: number;
  /** What shows where the source does not reach; white unless given. A JPEG is never clear. */
  readonly background?: 'white' | 'clear';
  readonly format: 'jpeg' | 'webp';
  /** Of the file, from 0 to 1; the best unless given. */
  readonly quality?: number;
}

/** A photo says in its file how it was held: sizes and drawings are as people see it. */
export interface Pictures {
  readSize(source: string): Promise<PictureSize>;
  /** Fails for a source that is no picture. */
  draw(drawing: Drawing): Promise<void>;
}
