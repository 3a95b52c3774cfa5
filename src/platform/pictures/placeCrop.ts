import type { Drawing, PictureSize } from './types';

/**
 * Where the new picture lies in the source once that has been scaled and turned: turning makes the
 * picture as large as the box around it, with the same middle.
 */
export function placeCrop(source: PictureSize, { size, centre, rotate = 0, scale = 1 }: Omit<Drawing, 'path'>) {
  const [sin, cos] = [Math.sin(rotate), Math.cos(rotate)];
  const width = source.width * scale;
  const height = source.height * scale;
  const turned = {
    width: Math.abs(width * cos) + Math.abs(height * sin),
    height: Math.abs(width * sin) + Math.abs(height * cos),
  };
  const x = centre.x * scale - width / 2;
  const y = centre.y * scale - height / 2;
  const middle = { x: turned.width / 2 + x * cos - y * sin, y: turned.height / 2 + x * sin + y * cos };

  const left = Math.max(0, Math.round(middle.x - size.width / 2));
  const top = Math.max(0, Math.round(middle.y - size.height / 2));
  const right = Math.min(Math.floor(turned.width), Math.round(middle.x + size.width / 2));
  const bottom = Math.min(Math.floor(turned.height), Math.round(middle.y + size.height / 2));
  return { originX: left, originY: top, width: Math.max(1, right - left), height: Math.max(1, bottom - top) };
}
