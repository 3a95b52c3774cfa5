/** What a camera sees of a code that the app draws: grey pixels, before anything happens to them. */
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import type { PicturePixels } from '@/platform/imageCodes/zxing';
import { fitToPixels, getBarcodeSize, QUIET_ZONE } from '../drawing/barcodeSize';
import type { Drawing } from '../drawing/drawBarcode';

const SMALLEST_CARD = { width: 272, height: 170 };
/** Of the coarsest screens. */
const PIXELS_PER_POINT = 2;

type Point = readonly [x: number, y: number];

const numbers = (text: string) => (text.match(/-?[\d.]+/g) ?? []).map(Number);

/** The outlines of everything dark. Bars come as strokes, all others as filled shapes. */
function outlinesOf(svg: string): Point[][] {
  return [...svg.matchAll(/<path ([^>]+)>/g)].flatMap(([, attributes = '']) => {
    const stroke = Number(/stroke-width="([\d.]+)"/.exec(attributes)?.[1] ?? 0) / 2;
    const parts = (/ ?\bd="([^"]+)"/.exec(attributes)?.[1] ?? '').split('M').filter(Boolean);
    return parts.map((part): Point[] => {
      const flat = numbers(part);
      const points = flat.flatMap((x, at): Point[] => (at % 2 ? [] : [[x, flat[at + 1] ?? 0]]));
      const [[x, top] = [0, 0], [, bottom] = [0, 0]] = points;
      return stroke
        ? [
            [x - stroke, top],
            [x + stroke, top],
            [x + stroke, bottom],
            [x - stroke, bottom],
          ]
        : points;
    });
  });
}

export interface GreyPicture {
  readonly width: number;
  readonly height: number;
  /** A byte for each pixel, 255 is white. */
  readonly light: Uint8ClampedArray;
}

/** The screen as a reader sees it: the code in its size on the smallest phone, on white paper. */
export function photograph({ svg, columns }: Drawing, type: BarcodeType): GreyPicture {
  const { width: room, height: codeHeight } = getBarcodeSize(type, SMALLEST_CARD, false);
  const size = { width: fitToPixels(room, columns, PIXELS_PER_POINT), height: codeHeight };
  const [, , boxWidth = 1, boxHeight = 1] = numbers(/viewBox="([^"]+)"/.exec(svg)?.[1] ?? '');
  const isStretched = svg.includes('preserveAspectRatio="none"');
  const shared = Math.min(size.width / boxWidth, size.height / boxHeight);
  const scaleX = (isStretched ? size.width / boxWidth : shared) * PIXELS_PER_POINT;
  const scaleY = (isStretched ? size.height / boxHeight : shared) * PIXELS_PER_POINT;
  const margin = QUIET_ZONE * PIXELS_PER_POINT;
  const width = Math.ceil(boxWidth * scaleX + 2 * margin);
  const height = Math.ceil(boxHeight * scaleY + 2 * margin);
  const light = new Uint8ClampedArray(width * height).fill(255);

  const outlines = outlinesOf(svg);
  for (let row = 0; row < height; row += 1) {
    const y = (row + 0.5 - margin) / scaleY;
    const crossings = outlines.flatMap((points) =>
      points.flatMap(([x, from], at) => {
        const to = points[(at + 1) % points.length]?.[1] ?? from;
        return from <= y === to <= y ? [] : [x];
      }),
    );
    crossings.sort((a, b) => a - b);
    for (let at = 0; at < crossings.length; at += 2) {
      const [from = 0, to = 0] = crossings.slice(at, at + 2).map((x) => Math.round(x * scaleX + margin));
      light.fill(0, row * width + from, row * width + to);
    }
  }
  return { width, height, light };
}

/** As a canvas would hand it out. */
export function toPixels({ width, height, light }: GreyPicture): PicturePixels {
  const data = new Uint8ClampedArray(light.length * 4).fill(255);
  for (const [index, level] of light.entries()) data.fill(level, index * 4, index * 4 + 3);
  return { width, height, data };
}
