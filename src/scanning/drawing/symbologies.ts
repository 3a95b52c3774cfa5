import type { BarcodeType } from '@/core/barcodes/barcodeTypes';

/** The drawing library's names for the types that cards carry. */
const TO_BWIP_TYPE: Readonly<Record<Exclude<BarcodeType, 'NONE'>, string>> = {
  QRCODE: 'qrcode',
  CODE128: 'code128',
  CODE39: 'code39',
  CODE93: 'code93',
  EAN8: 'ean8',
  EAN13: 'ean13',
  UPCA: 'upca',
  UPCE: 'upce',
  CODABAR: 'rationalizedCodabar',
  ITF: 'interleaved2of5',
  ITF14: 'itf14',
  AZTEC: 'azteccode',
  PDF417: 'pdf417',
  DATAMATRIX: 'datamatrix',
  DATABAR: 'databaromni',
  DATABARLIMITED: 'databarlimited',
  DATABAREXP: 'databarexpanded',
  DATABARSTACKED: 'databarstacked',
  ISBN13: 'isbn',
  ISBN10: 'isbn',
};

const isDrawn = (name: string): name is keyof typeof TO_BWIP_TYPE => Object.hasOwn(TO_BWIP_TYPE, name);

/** The library knows more types than cards do: any other name reaches it as it is written there. */
export function mapBarcodeTypeToBwip(type: string): string {
  const name = type.toUpperCase().replaceAll('_', '');
  return isDrawn(name) ? TO_BWIP_TYPE[name] : name.toLowerCase();
}
