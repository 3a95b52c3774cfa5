import { getWindowSize } from '@/platform/windowSize';

/** The width of the phone that fixed sizes are designed on. */
const DESIGN_WIDTH = 390;

/** A design size on this device: smaller phones shrink it a little, larger ones keep it. */
export function getSize(points: number): number {
  const { width, height } = getWindowSize();
  const scale = Math.min(1, Math.max(0.8, Math.min(width, height) / DESIGN_WIDTH));
  return Math.round(points * scale);
}
