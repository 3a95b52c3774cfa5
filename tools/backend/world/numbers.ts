/** Numbers and codes of cards, the same for the same seed at every start. */
import { BarcodeType } from '@/core/barcodes/barcodeTypes';
import { worldId } from './ids';

export const digits = (seed: string, length: number): string =>
  [...worldId(seed, 'digits')]
    .map((digit) => Number.parseInt(digit, 16) % 10)
    .join('')
    .slice(0, length);

/** The digits with the one behind them that checks the others, as all article numbers have it. */
function checked(body: string): string {
  const sum = [...body].reverse().reduce((total, digit, index) => total + Number(digit) * (index % 2 ? 1 : 3), 0);
  return body + ((10 - (sum % 10)) % 10);
}

const ARTICLE_LENGTHS: Readonly<Record<string, number>> = { [BarcodeType.EAN13]: 13, [BarcodeType.UPCA]: 12 };
const USUAL_LENGTH = 16;

/** A member's number as the brand's code and its printed form ("#" for a digit) have it. */
export function memberNumber(seed: string, barcode: string, format?: string): string {
  const articleLength = ARTICLE_LENGTHS[barcode];
  if (articleLength) return checked(`2${digits(seed, articleLength - 2)}`);
  return digits(seed, format?.replaceAll(/[^#]/g, '').length || USUAL_LENGTH);
}
