import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { files } from '@/platform/files';
import { type Barcode, drawBarcode } from '../drawing/drawBarcode';
import { photograph } from '../testing/photograph';
import { readPicture, scanPicture } from './pictureCodes';

/** A photo of a code, in the plainest format that there is. */
async function takePhoto(code: Barcode): Promise<string> {
  const { width, height, light } = photograph(await drawBarcode(code), code.type);
  const file = Buffer.concat([Buffer.from(`P5 ${width} ${height} 255\n`), Buffer.from(light)]);
  const path = `${files.cachesPath}/${code.type}.pgm`;
  await files.write(path, file.toString('base64'), 'base64');
  return `file://${path}`;
}

const AMERICAN = '036000291452';

it.each<{ type: BarcodeType; value: string; wanted?: BarcodeType; found?: string }>([
  { type: 'QRCODE', value: 'table 12' },
  { type: 'CODE93', value: 'LIB4471' },
  { type: 'CODABAR', value: 'A40156B', found: '40156' },
  { type: 'UPCA', value: AMERICAN },
  { type: 'UPCA', value: AMERICAN, wanted: 'EAN13', found: `0${AMERICAN}` },
  // Each leaves other zeros out.
  { type: 'UPCE', value: '01234505' },
  { type: 'UPCE', value: '01234531' },
  { type: 'UPCE', value: '01234543' },
  { type: 'UPCE', value: '01234565' },
])('finds "$value" in a photo, $type', async ({ type, value, wanted = type, found = value }) => {
  expect(await scanPicture(await takePhoto({ type, value }), { barcodeTypes: [wanted] })).toMatchObject({
    type: wanted,
    value: found,
  });
});

it('finds nothing where there is no code that counts, and fails for what is no picture', async () => {
  const photo = await takePhoto({ type: 'QRCODE', value: 'table 12' });
  expect(await scanPicture(photo, { barcodeTypes: ['EAN13'] })).toBeNull();
  expect(await readPicture(photo, ['EAN_13'])).toMatchObject({ value: 'table 12' });
  await expect(scanPicture('', {})).rejects.toThrow('Image path is required');
  await expect(scanPicture('file:///caches/none.jpg', {})).rejects.toThrow();
});
