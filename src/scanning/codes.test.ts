import type { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { formatsOf, prepareDetectedBarcodes, readBarcodeTypes, selectBestBarcode, toBarcodeType } from './codes';
import type { DetectedBarcode } from './scanRecords';

const read = (format: string, value: string): DetectedBarcode => ({
  type: toBarcodeType(format, value),
  value,
  rawValue: value,
  format,
});
const short = ({ type, value }: DetectedBarcode): string => `${type} ${value}`;

it.each([
  { format: 'ean-13', value: '9780306406157', type: 'ISBN13' },
  { format: 'EAN_13', value: '9770306406158', type: 'EAN13' },
  { format: 'code-39', value: '080442957x', type: 'ISBN10' },
  { format: 'CODE_39', value: 'GYM-42', type: 'CODE39' },
  { format: 'itf', value: '15400141288763', type: 'ITF14' },
  { format: 'ITF', value: '15400141288764', type: 'ITF' },
  { format: 'itf-14', value: '1', type: 'ITF14' },
  { format: 'gs1-data-bar', value: '1', type: 'DATABAR' },
  { format: 'qr', value: 'x', type: 'QRCODE' },
  { format: 'constructor', value: 'x', type: 'NONE' },
])('takes a reading of $value as $format for $type', ({ format, value, type }) => {
  expect(toBarcodeType(format, value)).toBe(type);
});

it('asks readers only for what they know', () => {
  expect(formatsOf([])).toHaveLength(13);
  expect(formatsOf(['ITF14', 'ITF', 'ISBN10'])).toEqual(['itf', 'code-39']);
  expect(formatsOf(['DATABAR', 'NONE'])).toEqual([]);
  expect(readBarcodeTypes(['qr_code', 'Ean13', 'nonsense'])).toEqual(['QRCODE', 'EAN13']);
});

interface Case {
  readonly why: string;
  readonly codes: readonly DetectedBarcode[];
  readonly barcodeTypes?: readonly BarcodeType[];
  readonly preferredTypes?: readonly BarcodeType[];
  readonly countryCode?: string;
  readonly kept: readonly string[];
}

const cardNumber = read('code-39', '0306406152');
const box = read('itf', '15400141288763');
const american = read('upc-a', '036000291452');
const european = read('ean-13', '0036000291452');

it.each<Case>([
  { why: 'a card number that could be a book’s', codes: [cardNumber], kept: ['CODE39 0306406152'] },
  { why: 'the same for a card', codes: [cardNumber], barcodeTypes: ['CODE39'], kept: ['CODE39 0306406152'] },
  { why: 'the same for a bookshop', codes: [cardNumber], barcodeTypes: ['ISBN10'], kept: ['ISBN10 0306406152'] },
  { why: 'a number that could be a box’s', codes: [box], barcodeTypes: ['ITF'], kept: ['ITF 15400141288763'] },
  { why: 'the same for a card that likes them', codes: [box], preferredTypes: ['ITF'], kept: ['ITF 15400141288763'] },
  { why: 'a box', codes: [box], kept: ['ITF14 15400141288763'] },
  { why: 'stripes that are no code', codes: [read('itf', '12345'), read('itf', '1234567')], kept: [] },
  { why: 'the edge of a square code', codes: [read('codabar', 'C28A'), read('codabar', 'C146A')], kept: [] },
  { why: 'few digits', codes: [read('itf', '123456')], kept: ['ITF 123456'] },
  { why: 'a misread article', codes: [read('ean-13', '4006381333932')], kept: [] },
  { why: 'any text', codes: [read('code-128', '4006381333932')], kept: ['CODE128 4006381333932'] },
  { why: 'what nobody wants', codes: [read('qr', 'x')], barcodeTypes: ['EAN13'], kept: [] },
  { why: 'the sign of a GS1 code', codes: [read('code-128', ']C101')], kept: ['CODE128 01'] },
  { why: 'a frame', codes: [read('codabar', 'A40156B')], kept: ['CODABAR 40156'] },
  {
    why: 'an American article in Europe',
    codes: [american],
    countryCode: 'DE',
    kept: ['EAN13 0036000291452', 'UPCA 036000291452'],
  },
  { why: 'a European form in America', codes: [european], kept: ['UPCA 036000291452', 'EAN13 0036000291452'] },
  { why: 'a European article in America', codes: [read('ean-13', '4006381333931')], kept: ['EAN13 4006381333931'] },
  { why: 'an American one wanted as such', codes: [american], barcodeTypes: ['UPCA'], kept: ['UPCA 036000291452'] },
])('reads $why', ({ codes, kept, ...wishes }) => {
  const prepared = prepareDetectedBarcodes(codes, wishes);
  expect(prepared.map(short)).toEqual(kept);
  if (prepared[0]?.type === 'CODABAR') expect(prepared[0].rawValue).toBe('A40156B');
});

it('chooses the code that tills read, unless another is preferred', () => {
  const codes = [read('qr', 'x'), read('ean-13', '4006381333931')];
  expect(selectBestBarcode(codes)?.type).toBe('EAN13');
  expect(selectBestBarcode(codes, ['AZTEC', 'QRCODE'])?.type).toBe('QRCODE');
  expect(selectBestBarcode(codes.slice(0, 1))?.type).toBe('QRCODE');
  expect(selectBestBarcode([])).toBeNull();
  const own = read('qr', 'https://code.orvik.example/t12');
  expect(selectBestBarcode([...codes, own])).toBe(own);
  expect(selectBestBarcode([...codes, own], ['EAN13'])?.type).toBe('EAN13');
});
