/** The value of a card number field for a code that was read, from the card itself or from a photo of it. */
import { BarcodeType, normalizeBarcodeTypeEnum } from '@/core/barcodes/barcodeTypes';
import { type CardNumberRules, extractCardNumberFromBarcode } from '@/core/barcodes/extraction';
import type { ScannedCode } from './codeScanner';

export interface ScannedCardNumber {
  readonly number: string;
  readonly barcode: string;
  readonly barcodeType: BarcodeType;
  readonly scan: true;
}

export function toCardNumber({ type, value, rawValue }: ScannedCode, rules: CardNumberRules = {}): ScannedCardNumber {
  const barcodeType = normalizeBarcodeTypeEnum(type);
  const { barcodePatterns, numberPatterns, numberFormats } = rules;
  const given = { barcodePatterns, numberPatterns, numberFormats, number: value };
  return {
    number: extractCardNumberFromBarcode(value, barcodeType, given),
    // Codabar numbers are told apart by the characters around them, too.
    barcode: (barcodeType === BarcodeType.CODABAR && rawValue) || value,
    barcodeType,
    scan: true,
  };
}
