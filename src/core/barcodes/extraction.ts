/** The card number behind a scanned code, by the rules of the card master. */
import { logger } from '@/core/log/logger';
import { isNumberOnly } from '@/core/util/text';
import { type BarcodeType, is2DBarcode } from './barcodeTypes';
import { cleanseCardNumber } from './cardNumber';
import { compilePattern } from './patterns';
import { isLongCode } from './values';

const log = logger('barcode/extraction');

type Patterns = readonly string[] | null | undefined;

export interface CardNumberRules {
  /** What to fall back on; the scanned value unless given. */
  number?: string;
  barcodePatterns?: Patterns;
  numberPatterns?: Patterns;
  numberFormats?: Patterns;
}

/** What the first fitting pattern picks out, or the whole value. */
export function extractCardNumber(value: string, patterns: Patterns): string {
  for (const pattern of patterns ?? []) {
    const found = compilePattern(pattern, log, 'Invalid pattern:')?.exec(value)?.[0];
    if (found) return found;
  }
  return value;
}

/** Patterns that don't compile forbid nothing. */
export function isValidNumber(number: string, patterns: Patterns): boolean {
  const compiled = (patterns ?? []).flatMap((pattern) => compilePattern(pattern, log, 'Invalid number pattern:') ?? []);
  return compiled.length === 0 || compiled.some((pattern) => pattern.test(number));
}

/** Empty when the code holds no number that a person could use: a web address, or too much. */
export function extractCardNumberFromBarcode(value: string, type: BarcodeType, rules: CardNumberRules): string {
  const { number = value, barcodePatterns, numberPatterns, numberFormats } = rules;
  const extracted = barcodePatterns?.length ? extractCardNumber(value, barcodePatterns) : undefined;
  const isNumber = (extracted !== undefined && isValidNumber(extracted, numberPatterns)) || isNumberOnly(value);
  if ((is2DBarcode(type) && !isNumber) || isLongCode(extracted ?? value)) return '';

  const candidate = extracted ?? number;
  const cleansed = numberFormats?.length ? cleanseCardNumber(candidate) : candidate;
  return isValidNumber(cleansed, numberPatterns) ? cleansed : number;
}
