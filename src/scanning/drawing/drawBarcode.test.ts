import {
  BarcodeFormat,
  BinaryBitmap,
  DecodeHintType,
  GlobalHistogramBinarizer,
  MultiFormatReader,
  RGBLuminanceSource,
} from '@zxing/library';
import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { photograph } from '../testing/photograph';
import { type Drawing, drawBarcode } from './drawBarcode';

function read(drawing: Drawing, type: BarcodeType, format: BarcodeFormat): string {
  const reader = new MultiFormatReader();
  const hints = new Map<DecodeHintType, unknown>([
    [DecodeHintType.POSSIBLE_FORMATS, [format]],
    [DecodeHintType.TRY_HARDER, true],
  ]);
  const { light, width, height } = photograph(drawing, type);
  const source = new RGBLuminanceSource(light, width, height);
  return reader.decode(new BinaryBitmap(new GlobalHistogramBinarizer(source)), hints).getText();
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
