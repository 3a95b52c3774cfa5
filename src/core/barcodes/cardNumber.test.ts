import { BarcodeType } from './barcodeTypes';
import { formatCardNumber, formatCardNumberForDisplay } from './cardNumber';
import { type CardNumberRules, extractCardNumberFromBarcode } from './extraction';
import { isBarcode, isHiddenLongBarcode } from './values';

it.each([
  ['1234567890', '#### #### ####', '1234 5678 90'],
  ['12345', '##-##', '12-345'],
  ['12', '(##)', '(12'],
  ['123', '(##)', '(12)3'],
  ['991234', '^#^# ####', ' 1234'],
  ['1234', '/', '1234'],
  ['1234', undefined, '1234'],
])('lays %s out by the mask %s', (number, mask, printed) => {
  expect(formatCardNumber(number, mask)).toBe(printed);
});

describe('with several masks', () => {
  const patterns = ['^\\d{16}$', '^\\d{10}$'];
  const masks = ['#### #### #### ####', '###-###-####'];

  it.each([
    ['1234567890', '123-456-7890', 'the one whose pattern fits'],
    ['12345678', '123-456-78', 'the longest that is half reached while the number is typed'],
    ['123456789', '1234 5678 9', 'the longer one from there on'],
    ['123', '123', 'the first for what could become anything'],
  ])('prints %s as %s: %s', (number, printed) => {
    expect(formatCardNumberForDisplay(number, patterns, masks)).toBe(printed);
  });

  it('passes over a pattern that does not compile', () => {
    expect(formatCardNumberForDisplay('1234567890', ['(', ...patterns], ['-', ...masks])).toBe('123-456-7890');
  });
});

const LONG = '9'.repeat(31);

it.each<[BarcodeType, string, CardNumberRules, string, string]>([
  [BarcodeType.QRCODE, 'https://a.example/x', {}, '', 'an address'],
  [BarcodeType.QRCODE, '123456', {}, '123456', 'digits'],
  [BarcodeType.QRCODE, 'https://a.example/?c=4711', { barcodePatterns: ['\\d{4}'] }, '4711', 'a number in an address'],
  [BarcodeType.CODE128, LONG, {}, '', 'more than a number'],
  [BarcodeType.CODE128, LONG, { barcodePatterns: ['/^9{8}/i'] }, '99999999', 'a part of much'],
  [BarcodeType.CODE128, '12-34 56', { numberFormats: ['######'] }, '123456', 'separators that the mask brings itself'],
  [BarcodeType.CODE128, '12-34 56', {}, '12-34 56', 'separators without a mask'],
  [BarcodeType.CODE128, '12-34', { numberFormats: ['#'], numberPatterns: ['^\\d{9}$'] }, '12-34', 'no valid number'],
])('takes from a %s code with %s by %j the number %j: %s', (type, value, rules, number) => {
  expect(extractCardNumberFromBarcode(value, type, rules)).toBe(number);
});

it('knows what no card carries, and what no person reads', () => {
  const values = ['4711', 'me@a.example', 'https://a.example/x', 'https://a.example/x?c=1'];
  expect(values.map(isBarcode)).toEqual([true, false, false, true]);
  expect(isHiddenLongBarcode(LONG, LONG, BarcodeType.QRCODE)).toBe(true);
  expect(isHiddenLongBarcode('9'.repeat(30), '9'.repeat(30), BarcodeType.QRCODE)).toBe(false);
});
