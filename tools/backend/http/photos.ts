/** Draws a card face out of a person's photo: a picture that holds the photo and shows a part of it. */
import type { PlainObject } from '@/core/util/objects';
import { partOf, type Row } from '../records';

const WIDTHS: Readonly<Record<string, number>> = { front: 1012, thumbnail: 404 };

/** Only numbers come into the drawing, whatever a device has sent. */
const numbers = (part: PlainObject, ...names: readonly string[]): number[] =>
  names.map((name) => Number(part[name]) || 0);

const DEGREES = 180 / Math.PI;

export function drawPhoto(photo: Row, version: string): { type: string; content: Buffer | string } {
  const { type, content, transform } = photo;
  const crop = partOf(photo, 'transform');
  const [x = 0, y = 0] = numbers(partOf(crop, 'offset'), 'x', 'y');
  const [width = 0, height = 0] = numbers(partOf(crop, 'size'), 'width', 'height');
  const [wide = 0, high = 0] = numbers(partOf(crop, 'image'), 'width', 'height');
  const outWidth = WIDTHS[version];
  if (!outWidth || !transform || width <= 0 || height <= 0 || wide <= 0 || high <= 0)
    return { type: String(type), content: Buffer.from(String(content), 'base64') };
  const turn = (Number(crop.rotate) || 0) * DEGREES;
  const size = `width="${outWidth}" height="${Math.round((outWidth * height) / width)}"`;
  return {
    type: 'image/svg+xml',
    content:
      `<svg xmlns="http://www.w3.org/2000/svg" ${size} viewBox="${x} ${y} ${width} ${height}">` +
      `<image width="${wide}" height="${high}" transform="rotate(${turn} ${wide / 2} ${high / 2})" ` +
      `href="data:${type};base64,${content}"/></svg>`,
  };
}
