import { CODE_FORMATS } from '@/platform/imageCodes/types';
import { findCodes } from '@/platform/imageCodes/zxing';
import { drawBarcode } from './drawing/drawBarcode';
import { type GreyPicture, photograph, toPixels } from './testing/photograph';

const SIDE = 1400;

/** Lays a picture on the paper, each of its points as large as given, a part of its height. */
function lay(paper: GreyPicture, picture: GreyPicture, [left, top]: readonly [number, number], scale = 1, part = 1) {
  for (let y = 0; y < picture.height * scale * part; y += 1) {
    for (let x = 0; x < picture.width * scale; x += 1) {
      const from = Math.floor(y / scale) * picture.width + Math.floor(x / scale);
      paper.light[(top + y) * SIDE + left + x] = picture.light[from] ?? 255;
    }
  }
}

it.each([
  { where: 'inside a square code', at: [300, 540], found: ['qr'] },
  { where: 'beside it', at: [300, 1150], found: ['ean-13', 'qr'] },
] as const)('reads stripes $where: $found', async ({ at, found }) => {
  const [square, stripes] = await Promise.all([
    drawBarcode({ type: 'QRCODE', value: `https://code.orvik.example/hall?p=${'aB3'.repeat(40)}` }),
    drawBarcode({ type: 'EAN13', value: '4006381333931' }),
  ]);
  const paper = { width: SIDE, height: SIDE, light: new Uint8ClampedArray(SIDE * SIDE).fill(255) };
  lay(paper, photograph(square, 'QRCODE'), [50, 0], 3);
  lay(paper, photograph(stripes, 'EAN13'), at, 1, 0.25);
  const codes = await findCodes(toPixels(paper), CODE_FORMATS);
  expect(codes.map(({ format }) => format).sort()).toEqual(found);
});
