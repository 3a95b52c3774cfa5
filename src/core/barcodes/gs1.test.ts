import { BarcodeType } from './barcodeTypes';
import { fixGS1_128, formatGS1ForRendering, isValidGS1Format, stripGS1Formatting } from './gs1';

const SEPARATOR = '\u001D';

/** The right side is what an independent barcode writer draws, and reads back as the left side. */
it.each([
  ['0109521234543213' + '3103000123', '(01)09521234543213(3103)000123', 'a weight in grams'],
  ['0109521234543213' + '3205000123', '(01)09521234543213(3205)000123', 'a weight with five decimals'],
  ['0109521234543213' + '10ABC123' + '17251231', '(01)09521234543213(10)ABC123(17)251231', 'a date behind a lot'],
  ['0109521234543213' + '10ABC' + '172512313103000123', '(01)09521234543213(10)ABC(17)251231(3103)000123', 'two'],
  ['37250', '(37)250', 'digits that are no element'],
  ['2199881799123456', '(21)99881799123456', 'a serial number with an impossible date at its end'],
  ['21A4221', '(21)A4221', 'a serial number that ends like the beginning of another element'],
  [`10LOT${SEPARATOR}37250${SEPARATOR}17251231`, '(10)LOT(37)250(17)251231', 'separators'],
  [`2112317251231${SEPARATOR}10A`, '(21)12317251231(10)A', 'what looks like a date before a separator'],
  ['99ABC', '(99)ABC', 'an unknown identifier'],
  ['(01)09521234543213', '(01)09521234543213', 'the form with brackets'],
])('writes %j as %s: %s', (raw, bracketed) => {
  expect(formatGS1ForRendering(raw, BarcodeType.DATABAREXP)).toBe(bracketed);
});

it('names the article number that readers give alone', () => {
  expect(formatGS1ForRendering('09521234543213', BarcodeType.DATABAR)).toBe('(01)09521234543213');
});

it('leaves the values of other types alone', () => {
  expect(formatGS1ForRendering('0109521234543213', BarcodeType.CODE128)).toBe('0109521234543213');
});

it.each([
  ['(01)09521234543213', true],
  ['0109521234543213', true],
  ['3105000123', true],
  ['(3105)000123', true],
  ['40012', true],
  ['(310)000123', false],
  ['(99)1', false],
  ['(abc)', false],
  ['99', false],
  ['', false],
])('tells whether %j begins with a known identifier: %j', (value, isKnown) => {
  expect(isValidGS1Format(value)).toBe(isKnown);
});

it('takes the brackets off', () => {
  expect(stripGS1Formatting('(01)09521234543213(10)A(b)')).toBe('010952123454321310A(b)');
});

it('takes off what a scanner says about the symbology', () => {
  expect(fixGS1_128(']C10109521234543213')).toBe('0109521234543213');
  expect(fixGS1_128('0109521234543213')).toBe('0109521234543213');
});
