/** How the phone is held, whatever its screen shows: the app stays upright. */
export const Hold = {
  PORTRAIT: 'portrait',
  UPSIDE_DOWN: 'upsideDown',
  LANDSCAPE_LEFT: 'landscapeLeft',
  LANDSCAPE_RIGHT: 'landscapeRight',
  FACE_UP: 'faceUp',
  FACE_DOWN: 'faceDown',
} as const;
export type Hold = (typeof Hold)[keyof typeof Hold];

/** Tells each change until the returned function is called; the first reading counts as one. */
export type WatchHold = (listener: (hold: Hold) => void) => () => void;
