/** Book numbers as they are printed below their code. */
import { logger } from '@/core/log/logger';
import { isValidISBN10, isValidISBN13 } from './checkDigits';

const log = logger('BarcodeFormatters');

/** The groups are the same for every book: telling publishers apart would take a table that changes. */
const LAYOUTS = [
  { name: 'ISBN-13', groups: /^(.{3})(.)(.{3})(.{5})(.)$/, isValid: isValidISBN13 },
  { name: 'ISBN-10', groups: /^(.)(.{3})(.{5})(.)$/, isValid: isValidISBN10 },
];

/** The length alone tells the two kinds apart. */
export function formatISBNForRendering(value: string): string {
  const places = value.replace(/[-\s]/g, '');
  for (const { name, groups, isValid } of LAYOUTS) {
    const parts = groups.exec(places);
    if (!parts) continue;
    if (!isValid(places)) log.warn(`Invalid ${name} check digit: ${places}`);
    return parts.slice(1).join('-');
  }
  log.warn(`Cannot determine ISBN type for value: ${value}`);
  return value;
}
