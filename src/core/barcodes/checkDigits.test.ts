import { BarcodeType } from './barcodeTypes';
import { isGtin, isValidISBN10, isValidISBN13, isValidITF14 } from './checkDigits';

/**
 * Codes printed on articles and books, or given as examples by those who issue the numbers. An
 * independent barcode writer accepts each, and refuses each with any other last digit.
 */
const CODES: ReadonlyArray<[kind: string, isValid: (value: string) => boolean, codes: string[]]> = [
  ['EAN-13', (value) => isGtin(BarcodeType.EAN13, value), ['4006381333931', '5901234123457', '9 780201 379624']],
  ['EAN-8', (value) => isGtin(BarcodeType.EAN8, value), ['73513537', '96385074']],
  ['UPC-A', (value) => isGtin(BarcodeType.UPCA, value), ['036000291452', '0-42100-00526-4']],
  ['ITF-14', isValidITF14, ['15400141288763', '1 54 00141 28876 3']],
  ['GTIN-14', (value) => isGtin(BarcodeType.ITF14, value), ['15400141288763']],
  ['ISBN-13', isValidISBN13, ['978-3-16-148410-0', '9791090636071']],
  ['ISBN-10', isValidISBN10, ['0-306-40615-2', '080442957X', '080442957x']],
];

it.each(CODES)('tells an %s code from one with a wrong last digit', (kind, isValid, codes) => {
  const digits = kind === 'ISBN-10' ? '0123456789X' : '0123456789';
  for (const code of codes) {
    const accepted = [...digits].filter((last) => isValid(code.slice(0, -1) + last));
    expect(accepted).toEqual([code.slice(-1).toUpperCase()]);
  }
});

it.each([
  ['04252614', 'the long form 042100005264'],
  ['01234133', 'zeros left out after three digits'],
  ['01234145', 'zeros left out after four digits'],
  ['01234558', 'zeros left out after five digits'],
  ['15654946', 'as it stands, like older records'],
])('takes the UPC-E code %s: %s', (code) => {
  expect(isGtin(BarcodeType.UPCE, code)).toBe(true);
});

it.each<[BarcodeType, string, string]>([
  [BarcodeType.UPCE, '04252613', 'neither form has this check digit'],
  [BarcodeType.UPCE, '24252618', 'there is no such number system'],
  [BarcodeType.EAN8, '04252614', 'only UPC-E has a long form'],
  [BarcodeType.EAN13, '400638133393', 'a digit is missing'],
  [BarcodeType.CODE128, '4006381333931', 'the type has no check digit'],
])('refuses %s %s: %s', (type, code) => {
  expect(isGtin(type, code)).toBe(false);
});

it('takes no other number for that of a book', () => {
  expect(isValidISBN13('9771234567003')).toBe(false);
  expect(isValidISBN10('X804429570')).toBe(false);
  expect(isValidISBN10('')).toBe(false);
});
