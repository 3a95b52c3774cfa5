/**
 * A phone lends its camera to one view at a time, and takes it back only when the last one has slid out: a view
 * that came earlier would lose it again. Whoever opens one waits for its turn, and says when it closes.
 */
import { delay } from '@/core/util/timing';

const FREE_AFTER_MS = 400;
let free: Promise<void> = Promise.resolve();

export const whenCameraIsFree = (): Promise<void> => free;

export function returnCamera(): void {
  free = delay(FREE_AFTER_MS);
}
