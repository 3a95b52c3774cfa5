import type { Drawing, PictureSize } from './types';

interface Part extends PictureSize {
  readonly originX: number;
  readonly originY: number;
}

type Placed = Pick<Drawing, 'size' | 'centre' | 'rotate' | 'scale'>;

function within(whole: PictureSize, middle: { x: number; y: number }, size: PictureSize): Part {
  const left = Math.max(0, Math.min(whole.width - 1, Math.round(middle.x - size.width / 2)));
  const top = Math.max(0, Math.min(whole.height - 1, Math.round(middle.y - size.height / 2)));
  const right = Math.min(whole.width, Math.round(middle.x + size.width / 2));
  const bottom = Math.min(whole.height, Math.round(middle.y + size.height / 2));
  return { originX: left, originY: top, width: Math.max(1, right - left), height: Math.max(1, bottom - top) };
}

/** What the new picture needs of the source, whole pixels with one to spare: turning all of it would take much memory. */
export function placeCut(source: PictureSize, { size, centre, rotate = 0, scale = 1 }: Placed): Part {
  const [sin, cos] = [Math.abs(Math.sin(rotate)), Math.abs(Math.cos(rotate))];
  const width = (size.width * cos + size.height * sin) / scale;
  const height = (size.width * sin + size.height * cos) / scale;
  return within(source, centre, { width: Math.round(width) + 2, height: Math.round(height) + 2 });
}

/**
 * Where the new picture lies in that part once it has been scaled and turned: turning makes a picture as large
 * as the box around it, with the same middle. `turned` is the size that came out, which is rounded in a way of
 * its own; nothing may be cut beyond it.
 */
export function placeCrop(part: Part, turned: PictureSize, { size, centre, rotate = 0, scale = 1 }: Placed): Part {
  const [sin, cos] = [Math.sin(rotate), Math.cos(rotate)];
  const x = (centre.x - part.originX - part.width / 2) * scale;
  const y = (centre.y - part.originY - part.height / 2) * scale;
  return within(turned, { x: turned.width / 2 + x * cos - y * sin, y: turned.height / 2 + x * sin + y * cos }, size);
}
