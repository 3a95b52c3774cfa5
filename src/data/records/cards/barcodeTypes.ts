/** The code symbologies that cards and offers carry, and what may be stored of them. */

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

const MAX_BARCODE_LENGTH = 4096;

/** Known by its value or by one of its other names; none at all is fine, too. */
export function isValidBarcodeType(type: string | null | undefined): boolean {
  return !type || Object.hasOwn(BarcodeType, type) || Object.hasOwn(BARCODE_TYPE_MAP, type.toUpperCase());
}

export function isValidBarcode(value: string | null | undefined): boolean {
  return !value || value.length <= MAX_BARCODE_LENGTH;
}
