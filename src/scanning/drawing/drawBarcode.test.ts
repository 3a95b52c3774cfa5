import {
  BarcodeFormat,
  BinaryBitmap,
  DecodeHintType,
  GlobalHistogramBinarizer,
  MultiFormatReader,
  RGBLuminanceSource,
} from '@zxing/library';
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { fitToPixels, getBarcodeSize, QUIET_ZONE } from './barcodeSize';
import { type Drawing, drawBarcode } from './drawBarcode';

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

/** The screen as a reader sees it: the code in its size on the smallest phone, on white paper. */
function photograph({ svg, columns }: Drawing, type: BarcodeType) {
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
  return new RGBLuminanceSource(light, width, height);
}

function read(drawing: Drawing, type: BarcodeType, format: BarcodeFormat): string {
  const reader = new MultiFormatReader();
  const hints = new Map<DecodeHintType, unknown>([
    [DecodeHintType.POSSIBLE_FORMATS, [format]],
    [DecodeHintType.TRY_HARDER, true],
  ]);
  return reader.decode(new BinaryBitmap(new GlobalHistogramBinarizer(photograph(drawing, type))), hints).getText();
}

it.each<{ type: BarcodeType; format: BarcodeFormat; value: string; text?: string }>([
  { type: 'QRCODE', format: BarcodeFormat.QR_CODE, value: 'https://orvik.example/c/8f14e45f?x=1' },
  { type: 'AZTEC', format: BarcodeFormat.AZTEC, value: 'HARBOUR-33' },
  { type: 'DATAMATRIX', format: BarcodeFormat.DATA_MATRIX, value: 'SB-2044-8812' },
  { type: 'PDF417', format: BarcodeFormat.PDF_417, value: 'FERRY 20 4471 2' },
  { type: 'CODE128', format: BarcodeFormat.CODE_128, value: '123456789012345678901234567890' },
  { type: 'CODE39', format: BarcodeFormat.CODE_39, value: 'GYM-0042-X' },
  { type: 'CODABAR', format: BarcodeFormat.CODABAR, value: 'A40156B' },
  { type: 'CODABAR', format: BarcodeFormat.CODABAR, value: 'T40156N', text: 'A40156B' },
  { type: 'ITF', format: BarcodeFormat.ITF, value: '12345678901234567890' },
  { type: 'ITF14', format: BarcodeFormat.ITF, value: '15400141288763' },
  { type: 'EAN13', format: BarcodeFormat.EAN_13, value: '4006381333931' },
  { type: 'EAN8', format: BarcodeFormat.EAN_8, value: '96385074' },
  { type: 'UPCA', format: BarcodeFormat.UPC_A, value: '036000291452' },
  { type: 'ISBN13', format: BarcodeFormat.EAN_13, value: '9780306406157' },
  { type: 'ISBN10', format: BarcodeFormat.EAN_13, value: '0306406152', text: '9780306406157' },
  { type: 'DATABAR', format: BarcodeFormat.RSS_14, value: '24012345678905' },
])(
  'shows $type so that a reader finds "$value" on the smallest phone',
  async ({ type, format, value, text = value }) => {
    expect(read(await drawBarcode({ type, value }), type, format)).toBe(text);
  },
);

it.each<{ type: BarcodeType; value: string }>([
  { type: 'EAN13', value: '12' },
  { type: 'ITF14', value: 'letters' },
])('refuses what is no $type', async ({ type, value }) => {
  await expect(drawBarcode({ type, value })).rejects.toThrow();
});
