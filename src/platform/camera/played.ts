/** What the played camera sees, in pages and in tests alike. */
import { inBrowser } from '../host';
import type { PicturePixels } from '../imageCodes/zxing';
import { Listeners } from '../listeners';
import { onReset } from '../standIns/resets';

/** The address of a picture, or its pixels. Null: it is dark. */
export type Scene = string | PicturePixels | null;

export interface Played {
  readonly hasCamera: boolean;
  /** Undefined leaves it to the browser's own camera. */
  readonly scene?: Scene;
}

const AS_FOUND: Played = { hasCamera: true, scene: inBrowser ? undefined : null };
let played: Played = AS_FOUND;
export const news = new Listeners<Played>();
export const failures = new Listeners<Error>();

function play(changes: Partial<Played>): void {
  played = { ...played, ...changes };
  news.tell(played);
}

export const getPlayed = (): Played => played;

export const cameraControls = {
  /** Holds a picture before the camera: an address, or pixels; null for the dark. */
  pointCameraAt(scene: Scene): void {
    play({ scene });
  },
  /** A phone without any camera, or one that has it again. */
  setCamera(hasCamera: boolean): void {
    play({ hasCamera });
  },
  /** The camera in use breaks. */
  failCamera(message = 'The camera is in use'): void {
    failures.tell(new Error(message));
  },
};

onReset(() => play(AS_FOUND));
