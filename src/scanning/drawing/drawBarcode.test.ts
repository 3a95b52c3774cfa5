import { readFileSync } from 'node:fs';
import { prepareZXingModule, type ReaderOptions, readBarcodes } from 'zxing-wasm/reader';
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { photograph } from '../testing/photograph';
import { type Drawing, drawBarcode } from './drawBarcode';

type Format = NonNullable<ReaderOptions['formats']>[number];

beforeAll(() => {
  const wasmBinary = new Uint8Array(readFileSync(require.resolve('zxing-wasm/reader/zxing_reader.wasm'))).buffer;
  prepareZXingModule({ overrides: { wasmBinary } });
});

async function read(drawing: Drawing, type: BarcodeType, format: Format): Promise<string | undefined> {
  const { light, width, height } = photograph(drawing, type);
  const data = Uint8ClampedArray.from({ length: 4 * light.length }, (_, at) => light[at >> 2] ?? 0);
  const picture = { data, width, height, colorSpace: 'srgb' } as const;
  const [code] = await readBarcodes(picture, { formats: [format], textMode: 'Plain' });
  return code?.text;
}

it.each<{ type: BarcodeType; format: Format; value: string; text?: string }>([
  { type: 'QRCODE', format: 'QRCode', value: 'https://orvik.example/c/8f14e45f?x=1' },
  { type: 'AZTEC', format: 'Aztec', value: 'HARBOUR-33' },
  { type: 'DATAMATRIX', format: 'DataMatrix', value: 'SB-2044-8812' },
  { type: 'PDF417', format: 'PDF417', value: 'FERRY 20 4471 2' },
  { type: 'CODE128', format: 'Code128', value: '123456789012345678901234567890' },
  { type: 'CODE39', format: 'Code39', value: 'GYM-0042-X' },
  { type: 'CODE93', format: 'Code93', value: 'LIB-93-2210' },
  { type: 'CODABAR', format: 'Codabar', value: 'A40156B' },
  { type: 'CODABAR', format: 'Codabar', value: 'T40156N', text: 'A40156B' },
  { type: 'ITF', format: 'ITF', value: '12345678901234567890' },
  { type: 'ITF14', format: 'ITF', value: '15400141288763' },
  { type: 'EAN13', format: 'EAN13', value: '4006381333931' },
  { type: 'EAN8', format: 'EAN8', value: '96385074' },
  { type: 'UPCA', format: 'UPCA', value: '036000291452', text: '0036000291452' },
  { type: 'ISBN13', format: 'EAN13', value: '9780306406157' },
  { type: 'ISBN10', format: 'EAN13', value: '0306406152', text: '9780306406157' },
  { type: 'DATABAR', format: 'DataBar', value: '24012345678905', text: '0124012345678905' },
  { type: 'DATABARLIMITED', format: 'DataBarLimited', value: '15012345678907', text: '0115012345678907' },
  { type: 'DATABAREXP', format: 'DataBarExpanded', value: '010952123454321310LOT7' },
])(
  'shows $type so that a reader finds "$value" on the smallest phone',
  async ({ type, format, value, text = value }) => {
    expect(await read(await drawBarcode({ type, value }), type, format)).toBe(text);
  },
);

it.each<{ type: BarcodeType; value: string }>([
  { type: 'EAN13', value: '12' },
  { type: 'ITF14', value: 'letters' },
])('refuses what is no $type', async ({ type, value }) => {
  await expect(drawBarcode({ type, value })).rejects.toThrow();
});
