/** The digits at the end of article and book numbers, which tell a misread code from a good one. */
import { BarcodeType, GTIN_BARCODE_TYPES } from './barcodeTypes';

const GTIN_LENGTHS: readonly number[] = [8, 12, 13, 14];

const withoutSeparators = (value: string | null | undefined): string => (value ?? '').replace(/[-\s]/g, '');

/** The weights 3 and 1 in turn, beginning beside the check digit: the rule of all GS1 numbers, ISBN-13 among them. */
function hasGs1CheckDigit(digits: string): boolean {
  const fromRight = [...digits].reverse().map(Number);
  const sum = fromRight.reduce((total, digit, place) => total + digit * (place % 2 ? 3 : 1), 0);
  return sum % 10 === 0;
}

/** The 12 digits that the 8 of a UPC-E code stand for: its last digit but one says where the zeros were left out. */
function expandUpce(digits: string): string | null {
  const parts = /^([01])(\d\d)(\d)(\d)(\d)(\d)(\d)$/.exec(digits);
  if (!parts) return null;
  const [, system, start, third, fourth, fifth, last, check] = parts;
  const head = `${system}${start}`;
  if (Number(last) <= 2) return `${head}${last}0000${third}${fourth}${fifth}${check}`;
  if (last === '3') return `${head}${third}00000${fourth}${fifth}${check}`;
  if (last === '4') return `${head}${third}${fourth}00000${fifth}${check}`;
  return `${head}${third}${fourth}${fifth}0000${last}${check}`;
}

/** The length is not tied to the type: scanners name one type for several of them. */
export function isGtin(type: string, value: string): boolean {
  if (!GTIN_BARCODE_TYPES.some((member) => member === type)) return false;
  const digits = value.replace(/\D/g, '');
  if (!GTIN_LENGTHS.includes(digits.length)) return false;
  // The check digit of a UPC-E code is that of its long form. Older records hold codes that were
  // checked as they stand, so these stay valid, too.
  const expanded = type === BarcodeType.UPCE ? expandUpce(digits) : null;
  return hasGs1CheckDigit(digits) || (expanded !== null && hasGs1CheckDigit(expanded));
}

export function isValidITF14(value: string | null | undefined): boolean {
  const digits = withoutSeparators(value);
  return /^\d{14}$/.test(digits) && hasGs1CheckDigit(digits);
}

export function isValidISBN13(value: string | null | undefined): boolean {
  const digits = withoutSeparators(value);
  return /^97[89]\d{10}$/.test(digits) && hasGs1CheckDigit(digits);
}

/** The last place may hold an X, which counts as ten. */
export function isValidISBN10(value: string | null | undefined): boolean {
  const places = withoutSeparators(value).toUpperCase();
  if (!/^\d{9}[\dX]$/.test(places)) return false;
  const sum = [...places].reduce(
    (total, place, index) => total + (10 - index) * (place === 'X' ? 10 : Number(place)),
    0,
  );
  return sum % 11 === 0;
}
