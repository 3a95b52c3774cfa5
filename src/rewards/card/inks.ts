/** Stamps are inked like this on every brand's card, so that nobody has to learn what is full. */
export interface Ink {
  readonly fill: string;
  /** What is printed with it: the mark, and the ring around it. */
  readonly mark: string;
}

export const AMBER: Ink = { fill: '#F5A623', mark: '#1A1008' };
/** For what is full, and for what can be used. */
export const GREEN: Ink = { fill: '#34C759', mark: '#052610' };
