interface FontFace {
  readonly family: string;
  readonly weight: 'normal' | 'bold';
  /** The shipped file (an asset module). */
  readonly source: number | string;
}

export interface Fonts {
  /** Makes shipped faces available; until then, and where it fails, text is drawn in the system's own. */
  load(faces: readonly FontFace[]): Promise<void>;
  /** The folder of the shipped files, as a page inside the app names it. */
  readonly pagePath: string;
  /** The family as styles name it, with whatever the platform needs for glyphs that it lacks. */
  styleName(family: string): string;
}
