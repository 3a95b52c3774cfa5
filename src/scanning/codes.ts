/** From what a reader sees to the one code that the person means. */
import {
  BarcodeType,
  GTIN_BARCODE_TYPES,
  is2DBarcode,
  normalizeBarcodeType,
  resolveBarcodeType,
} from '@/core/barcodes/barcodeTypes';
import { isGtin, isValidISBN10, isValidISBN13, isValidITF14 } from '@/core/barcodes/checkDigits';
import { fixCodabar } from '@/core/barcodes/codabar';
import { fixGS1_128 } from '@/core/barcodes/gs1';
import { normalizeUpcaToEan13 } from '@/core/barcodes/values';
import { CODE_FORMATS, type CodeFormat, type FoundCode } from '@/platform/imageCodes/types';
import { isOrvikCode } from './ownCodes';
import type { DetectedBarcode } from './scanRecords';

/** What readers are asked for. They know no codes of the DataBar family. */
const READER_FORMATS: Readonly<Partial<Record<BarcodeType, CodeFormat>>> = {
  CODE128: 'code-128',
  CODE39: 'code-39',
  CODE93: 'code-93',
  CODABAR: 'codabar',
  EAN13: 'ean-13',
  EAN8: 'ean-8',
  ITF: 'itf',
  ITF14: 'itf',
  UPCA: 'upc-a',
  UPCE: 'upc-e',
  QRCODE: 'qr',
  PDF417: 'pdf-417',
  AZTEC: 'aztec',
  DATAMATRIX: 'data-matrix',
  ISBN13: 'ean-13',
  ISBN10: 'code-39',
};

/** Numbers that are carried by a code of another type, which only their check digit tells. */
const SPECIAL_TYPES = [
  { type: BarcodeType.ISBN13, carrier: BarcodeType.EAN13, isValid: isValidISBN13 },
  { type: BarcodeType.ISBN10, carrier: BarcodeType.CODE39, isValid: isValidISBN10 },
  { type: BarcodeType.ITF14, carrier: BarcodeType.ITF, isValid: isValidITF14 },
];

const typeNamed = (name: string): BarcodeType | undefined => resolveBarcodeType(name.replaceAll('-', '_'));

/** Names of types as forms, pages and brands write them; unknown ones are left out. */
export const readBarcodeTypes = (names: readonly string[] = []): readonly BarcodeType[] =>
  names.flatMap((name) => typeNamed(name) ?? []);

/** Everything that can be read unless types are named; nothing when only such are named that no reader knows. */
export function formatsOf(types: readonly BarcodeType[]): readonly CodeFormat[] {
  if (types.length === 0) return CODE_FORMATS;
  return [...new Set(types.flatMap((type) => READER_FORMATS[type] ?? []))];
}

/** The type of a code as cards name it, by the reader's name for it and by what it says. */
export function toBarcodeType(format: string, value: string): BarcodeType {
  const type = typeNamed(format) ?? BarcodeType.NONE;
  return SPECIAL_TYPES.find(({ carrier, isValid }) => carrier === type && isValid(value))?.type ?? type;
}

export const toDetectedBarcode = ({ format, text }: Pick<FoundCode, 'format' | 'text'>): DetectedBarcode => ({
  type: toBarcodeType(format, text),
  value: text,
  rawValue: text,
  format,
});

/**
 * One in eleven ten-digit card numbers passes for a book's. So a special type counts only where it is asked
 * for, or where nobody asks for its carrier; old book numbers, which no shop prints as a code, only if asked for.
 */
function asWanted(code: DetectedBarcode, wanted: readonly BarcodeType[]): DetectedBarcode {
  const carrier = SPECIAL_TYPES.find(({ type }) => type === code.type)?.carrier;
  if (!carrier || wanted.includes(code.type)) return code;
  return wanted.includes(carrier) || code.type === BarcodeType.ISBN10 ? { ...code, type: carrier } : code;
}

/** Codabar has no check digit, and readers find up to three of its signs in the edge of a square code. */
const SHORTEST_CODABAR = 4;

/** Readers take shadows and edges for codes. What can be checked must be right. */
function isPlausible({ type, value }: DetectedBarcode): boolean {
  if (type === BarcodeType.ITF) return /^(?:\d\d){3,}$/.test(value);
  if (type === BarcodeType.CODABAR) return fixCodabar(value).length >= SHORTEST_CODABAR;
  return !GTIN_BARCODE_TYPES.includes(type) || isGtin(type, value);
}

/** Without the signs that readers add or keep and cards don't. */
function processBarcodeData<Code extends Pick<DetectedBarcode, 'type' | 'value'> & { rawValue?: string }>(
  code: Code,
): Code & { rawValue: string } {
  const { type, value } = code;
  const unmarked = type === BarcodeType.CODE128 ? fixGS1_128(value) : value;
  return {
    ...code,
    value: type === BarcodeType.CODABAR ? fixCodabar(unmarked) : unmarked,
    rawValue: code.rawValue || value,
  };
}

/** A stored code as a reader would give it. */
export function processModelBarcodeData(barcode?: string | null, barcodeType?: string | null) {
  if (!barcode || !barcodeType) return { barcode: barcode ?? '', barcodeType: barcodeType ?? '' };
  const type = normalizeBarcodeType(barcodeType) as BarcodeType;
  return { barcode: processBarcodeData({ type, value: barcode }).value, barcodeType: type };
}

const NORTH_AMERICA: readonly string[] = ['US', 'CA'];

/**
 * Adds the other form of an article number, in front: the American one has twelve digits, everybody else
 * writes the same code with a zero before it.
 */
function processBarcodes(
  codes: readonly DetectedBarcode[],
  preferences: readonly string[] = [],
  countryCode = 'US',
): readonly DetectedBarcode[] {
  const processed = codes.map(processBarcodeData);
  const [isLongWanted, isShortWanted] = [BarcodeType.EAN13, BarcodeType.UPCA].map((type) => preferences.includes(type));
  const isOpen = !isLongWanted && !isShortWanted;
  const isAmerican = NORTH_AMERICA.includes(countryCode);
  const short = processed.find(({ type }) => type === BarcodeType.UPCA)?.value;
  if (isLongWanted || (isOpen && !isAmerican)) {
    if (short === undefined) return processed;
    const value = normalizeUpcaToEan13(short);
    return [{ type: BarcodeType.EAN13, value, rawValue: value, format: 'EAN_13' }, ...processed];
  }
  const long = processed.find(({ type }) => type === BarcodeType.EAN13)?.value;
  if (!isOpen || !long?.startsWith('0')) return processed;
  const value = long.slice(1);
  return [{ type: BarcodeType.UPCA, value, rawValue: value, format: 'UPC_A' }, ...processed];
}

interface Wishes {
  /** No other type counts. */
  readonly barcodeTypes?: readonly BarcodeType[];
  /** Taken before all others when several codes are in the picture. */
  readonly preferredTypes?: readonly BarcodeType[];
  readonly countryCode?: string;
}

/** The codes of a picture that can be meant. */
export function prepareDetectedBarcodes(
  codes: readonly DetectedBarcode[],
  { barcodeTypes = [], preferredTypes = [], countryCode }: Wishes = {},
): readonly DetectedBarcode[] {
  const wanted = [...barcodeTypes, ...preferredTypes];
  const kept = codes
    .map((code) => asWanted(code, wanted))
    .filter(({ type }) => type !== BarcodeType.NONE && (barcodeTypes.length === 0 || barcodeTypes.includes(type)))
    .filter(isPlausible);
  return processBarcodes(kept, barcodeTypes.length > 0 ? barcodeTypes : preferredTypes, countryCode);
}

/**
 * Where nobody prefers one, the app's own code wins: whoever holds the phone to it means it, whatever stands beside it.
 * Else a code that tills read comes before a square one, which is often an advertisement.
 */
export function selectBestBarcode(
  codes: readonly DetectedBarcode[],
  preferredTypes: readonly BarcodeType[] = [],
): DetectedBarcode | null {
  const preferred = preferredTypes.map((wanted) => codes.find(({ type }) => type === wanted)).find(Boolean);
  const own = preferredTypes.length === 0 ? codes.find(({ value }) => isOrvikCode(value)) : undefined;
  return preferred ?? own ?? codes.find(({ type }) => !is2DBarcode(type)) ?? codes[0] ?? null;
}
