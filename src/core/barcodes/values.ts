/** What a scanned or stored value may be and hold. */
import { isEmail } from '@/core/util/text';
import { isRemoteUrl, parseURL } from '@/core/util/url';

type Given = string | null | undefined;

const MAX_BARCODE_LENGTH = 4096;
/** Longer codes hold more than a number that anybody could read out. */
const MAX_NUMBER_LENGTH = 30;

export function isValidBarcode(value: Given): boolean {
  return !value || value.length <= MAX_BARCODE_LENGTH;
}

/** False for what only leads somewhere: an e-mail address, or a web address that carries no data. */
export function isBarcode(value: string): boolean {
  if (isEmail(value)) return false;
  return !isRemoteUrl(value) || Object.keys(parseURL(value)?.params ?? {}).length > 0;
}

export const isLongCode = (value: string): boolean => value.length > MAX_NUMBER_LENGTH;

/** The number only repeats a long code, so the card has none that could be shown. */
export function isHiddenLongBarcode(number: Given, barcode: Given, type: Given): boolean {
  return Boolean(type) && Boolean(barcode) && number === barcode && isLongCode(barcode ?? '');
}

/** An EAN-13 code of a product from North America is its UPC-A code after a zero. */
export const normalizeUpcaToEan13 = (value: string): string => (value.length === 12 ? `0${value}` : value);
