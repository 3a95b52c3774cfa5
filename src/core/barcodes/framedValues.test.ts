import { getBarcodeDisplayName, isCodabar } from './barcodeTypes';
import { fixCodabar, formatCodabarForRendering } from './codabar';
import { formatISBN10, formatISBNForRendering } from './isbn';

it.each([
  ['A1234B', '1234', 'A1234B'],
  ['a1234', '1234', 'a1234A'],
  ['1234', '1234', 'A1234A'],
  ['1234t', '1234t', 'A1234t'],
  ['AB', 'AB', 'AB'],
  ['A', 'A', 'A'],
  ['', '', 'AA'],
])('takes the Codabar value %j without its frame as %j and draws it as %j', (scanned, fixed, drawn) => {
  expect(fixCodabar(scanned)).toBe(fixed);
  expect(formatCodabarForRendering(scanned)).toBe(drawn);
});

it.each([
  ['9783161484100', '978-3-161-48410-0'],
  ['0 306 40615 2', '0-306-40615-2'],
  ['0306406150', '0-306-40615-0'],
  ['12345', '12345'],
])('prints the book number %s as %s', (value, printed) => {
  expect(formatISBNForRendering(value)).toBe(printed);
});

it('names types as people know them', () => {
  expect(['PDF417', 'DATABARSTACKED'].map(getBarcodeDisplayName)).toEqual(['PDF-417', 'DATABARSTACKED']);
  expect([formatISBN10('123'), isCodabar('CODABAR')]).toEqual(['123', true]);
});
