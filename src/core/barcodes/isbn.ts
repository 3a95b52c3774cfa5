/** Book numbers as they are printed below their code. */
import { logger } from '@/core/log/logger';
import { isValidISBN10, isValidISBN13 } from './checkDigits';

const log = logger('BarcodeFormatters');

interface Layout {
  readonly name: string;
  /** The same for every book: telling publishers apart would take a table that changes. */
  readonly groups: RegExp;
  readonly isValid: (places: string) => boolean;
}

const ISBN13: Layout = { name: 'ISBN-13', groups: /^(.{3})(.)(.{3})(.{5})(.)$/, isValid: isValidISBN13 };
const ISBN10: Layout = { name: 'ISBN-10', groups: /^(.)(.{3})(.{5})(.)$/, isValid: isValidISBN10 };

export const stripISBNFormatting = (value: string): string => value.replace(/[-\s]/g, '');

function layOut(value: string, { name, groups, isValid }: Layout): string {
  const places = stripISBNFormatting(value);
  const parts = groups.exec(places);
  if (!parts) {
    log.warn(`Invalid ${name} length: ${places.length}`);
    return value;
  }
  if (!isValid(places)) log.warn(`Invalid ${name} check digit: ${places}`);
  return parts.slice(1).join('-');
}

export const formatISBN10 = (value: string): string => layOut(value, ISBN10);
export const formatISBN13 = (value: string): string => layOut(value, ISBN13);

/** The length alone tells the two kinds apart. */
export function formatISBNForRendering(value: string): string {
  const { length } = stripISBNFormatting(value);
  if (length === 13) return formatISBN13(value);
  if (length === 10) return formatISBN10(value);
  log.warn(`Cannot determine ISBN type for value: ${value}`);
  return value;
}
