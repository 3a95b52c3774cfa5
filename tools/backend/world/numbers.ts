/** Numbers and codes of cards, the same for the same seed at every start. */
import { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { worldId } from './ids';

export const digits = (seed: string, length: number): string =>
  [...worldId(seed, 'digits')]
    .map((digit) => Number.parseInt(digit, 16) % 10)
    .join('')
    .slice(0, length);

/** Thirteen digits of which the last one checks the others. */
function ean13(seed: string): string {
  const body = `2${digits(seed, 11)}`;
  const sum = [...body].reduce((total, digit, index) => total + Number(digit) * (index % 2 ? 3 : 1), 0);
  return body + ((10 - (sum % 10)) % 10);
}

const USUAL_LENGTH = 16;

/** A member's number as the brand's code and its printed form ("#" for a digit) have it. */
export const memberNumber = (seed: string, barcode: string, format?: string): string =>
  barcode === BarcodeType.EAN13 ? ean13(seed) : digits(seed, format?.replaceAll(/[^#]/g, '').length || USUAL_LENGTH);
