/** The code symbologies that cards and offers carry, and the names that others have for them. */
import { logger } from '@/core/log/logger';

const log = logger('barcode/validators');

export const BarcodeType = {
  EAN8: 'EAN8',
  EAN13: 'EAN13',
  UPCA: 'UPCA',
  UPCE: 'UPCE',
  ITF: 'ITF',
  ITF14: 'ITF14',
  CODE128: 'CODE128',
  CODE39: 'CODE39',
  CODE93: 'CODE93',
  CODABAR: 'CODABAR',
  DATABAR: 'DATABAR',
  DATABARLIMITED: 'DATABARLIMITED',
  DATABARSTACKED: 'DATABARSTACKED',
  DATABAREXP: 'DATABAREXP',
  ISBN13: 'ISBN13',
  ISBN10: 'ISBN10',
  QRCODE: 'QRCODE',
  AZTEC: 'AZTEC',
  PDF417: 'PDF417',
  DATAMATRIX: 'DATAMATRIX',
  /** The card shows no barcode. */
  NONE: 'NONE',
} as const;
export type BarcodeType = (typeof BarcodeType)[keyof typeof BarcodeType];

/** It can hold any text. */
export const DEFAULT_BARCODE_TYPE = BarcodeType.CODE128;

/** Type names as scanners, servers and older records write them, in capitals. */
export const BARCODE_TYPE_MAP: Readonly<Record<string, BarcodeType>> = {
  QR_CODE: 'QRCODE',
  QRCODE: 'QRCODE',
  QR: 'QRCODE',
  EAN_8: 'EAN8',
  EAN8: 'EAN8',
  EAN_13: 'EAN13',
  EAN13: 'EAN13',
  CODE_128: 'CODE128',
  CODE128: 'CODE128',
  CODE_39: 'CODE39',
  CODE39: 'CODE39',
  CODE_93: 'CODE93',
  CODE93: 'CODE93',
  UPC_A: 'UPCA',
  UPCA: 'UPCA',
  UPC_E: 'UPCE',
  UPCE: 'UPCE',
  CODABAR: 'CODABAR',
  ITF: 'ITF',
  ITF_14: 'ITF14',
  ITF14: 'ITF14',
  DATABAR: 'DATABAR',
  GS1_DATA_BAR: 'DATABAR',
  GS1_DATA_BAR_LIMITED: 'DATABARLIMITED',
  DATABARLIMITED: 'DATABARLIMITED',
  GS1_DATA_BAR_EXPANDED: 'DATABAREXP',
  DATABAREXP: 'DATABAREXP',
  ISBN_13: 'ISBN13',
  ISBN13: 'ISBN13',
  ISBN_10: 'ISBN10',
  ISBN10: 'ISBN10',
  AZTEC: 'AZTEC',
  PDF_417: 'PDF417',
  PDF417: 'PDF417',
  DATA_MATRIX: 'DATAMATRIX',
  DATAMATRIX: 'DATAMATRIX',
};

/** As people know them. */
const DISPLAY_NAMES: Readonly<Partial<Record<string, string>>> = {
  QRCODE: 'QR Code',
  AZTEC: 'Aztec',
  PDF417: 'PDF-417',
  DATAMATRIX: 'Data Matrix',
  CODE128: 'Code 128',
  CODE39: 'Code 39',
  CODE93: 'Code 93',
  CODABAR: 'Codabar',
  EAN13: 'EAN-13',
  EAN8: 'EAN-8',
  UPCA: 'UPC-A',
  UPCE: 'UPC-E',
  ITF: 'ITF',
  ITF14: 'ITF-14',
  DATABAR: 'GS1 DataBar',
  DATABARLIMITED: 'GS1 DataBar Limited',
  DATABAREXP: 'GS1 DataBar Expanded',
  ISBN13: 'ISBN-13',
  ISBN10: 'ISBN-10',
};

export const getBarcodeDisplayName = (type: string): string => DISPLAY_NAMES[type] ?? type;

export const isCodabar = (type: unknown): boolean => type === BarcodeType.CODABAR;

/** Their last digit is computed from the others. */
export const GTIN_BARCODE_TYPES: readonly BarcodeType[] = ['EAN8', 'EAN13', 'UPCA', 'UPCE', 'ITF14'];
/** Drawn as high as wide. */
export const SQUARE_BARCODE_TYPES: readonly BarcodeType[] = ['QRCODE', 'AZTEC', 'DATAMATRIX'];
export const TWO_D_BARCODE_TYPES: readonly BarcodeType[] = ['QRCODE', 'AZTEC', 'PDF417', 'DATAMATRIX'];

type Given = string | null | undefined;

/** By own keys only: names come from outside, and "constructor" is no barcode type. */
function knownType(name: string): BarcodeType | undefined {
  const key = name.toUpperCase();
  return Object.hasOwn(BARCODE_TYPE_MAP, key) ? BARCODE_TYPE_MAP[key] : undefined;
}

const isBarcodeType = (name: string): name is BarcodeType => Object.hasOwn(BarcodeType, name);

/** Known by its value or by one of its other names; none at all is fine, too. */
export function isValidBarcodeType(type: Given): boolean {
  return !type || isBarcodeType(type) || knownType(type) !== undefined;
}

/** An unknown name stays as it is. */
export function normalizeBarcodeType(type: Given): string {
  return type ? (knownType(type) ?? type) : '';
}

/** The type in which a card's code is drawn: its own, else the first that its card master allows. */
export function resolveBarcodeType(own: Given, allowed: readonly string[] = []): BarcodeType | undefined {
  const isDrawn = (name: string): name is BarcodeType => isBarcodeType(name) && name !== BarcodeType.NONE;
  return [own, ...allowed].map(normalizeBarcodeType).find(isDrawn);
}

/** For those who must draw something. */
export function normalizeBarcodeTypeEnum(type: string): BarcodeType {
  const known = knownType(type);
  if (!known) log.warn(`Unknown barcode type: ${type}, defaulting to CODE128`);
  return known ?? DEFAULT_BARCODE_TYPE;
}

function isOneOf(types: readonly BarcodeType[], type: Given): boolean {
  const name = type?.toUpperCase().replaceAll('_', '');
  return types.some((member) => member === name);
}

export const is2DBarcode = (type: Given): boolean => isOneOf(TWO_D_BARCODE_TYPES, type);
export const isSquareBarcode = (type: Given): boolean => isOneOf(SQUARE_BARCODE_TYPES, type);
