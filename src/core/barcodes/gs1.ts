/**
 * GS1 element strings: what a product code says, each value behind the identifier that names it.
 *
 * Scanners give them raw, one behind the other ("0104012345123456" + "10LOT7"); they are drawn from
 * the form that people read, with the identifiers in brackets. A value without a fixed length ends
 * at a separator character, which some scanners swallow. Then digits at the end of such a value
 * count as elements of their own only when they are whole ones: the wrong cut is a wrong code.
 */
import { isNumberOnly } from '@/core/util/text';
import { BarcodeType } from './barcodeTypes';
import { isValidITF14 } from './checkDigits';

interface Gs1Element {
  ai: string;
  value: string;
}

const SEPARATOR = '\u001D';
const SYMBOLOGY_IDENTIFIER = ']C1';

interface FixedValue {
  length: number;
  /** Tells a value from digits that only happen to stand behind its identifier. */
  accepts: (value: string) => boolean;
}

const isShortDate = (value: string): boolean => /^\d\d(?:0[1-9]|1[0-2])(?:[0-2]\d|3[01])$/.test(value);
const ARTICLE: FixedValue = { length: 14, accepts: isValidITF14 };
const DATE: FixedValue = { length: 6, accepts: isShortDate };
const number = (length: number): FixedValue => ({ length, accepts: isNumberOnly });

/** By identifier. A weight's has a fourth digit, which says how many decimals there are. */
const FIXED_VALUES: Readonly<Record<string, FixedValue>> = {
  '01': ARTICLE,
  '02': ARTICLE,
  '11': DATE,
  '12': DATE,
  '13': DATE,
  '15': DATE,
  '16': DATE,
  '17': DATE,
  '310': number(6),
  '320': number(6),
  '402': number(17),
  '422': number(3),
};
const OPEN_VALUES = ['10', '21', '30', '37', '400', '401', '420'];

function fixedValueAt(text: string): (FixedValue & { ai: string }) | null {
  const ai = Object.keys(FIXED_VALUES).find((identifier) => text.startsWith(identifier));
  const value = ai && FIXED_VALUES[ai];
  if (!value) return null;
  const isWeight = ai === '310' || ai === '320';
  return { ...value, ai: isWeight ? text.slice(0, 4) : ai };
}

const openIdentifierAt = (text: string): string | undefined =>
  OPEN_VALUES.find((identifier) => text.startsWith(identifier));

/** Whether it begins as an element does: with an identifier that is known, in brackets or without. */
export function isValidGS1Format(value: string): boolean {
  const [, bracketed] = /^\((\d{2,4})\)/.exec(value) ?? [];
  if (value.startsWith('(') && !bracketed) return false;
  const text = bracketed ?? value;
  const ai = fixedValueAt(text)?.ai ?? openIdentifierAt(text);
  // Of a weight the fourth digit belongs to the identifier.
  const isWhole = ai !== '310' && ai !== '320';
  return ai !== undefined && isWhole && (!bracketed || ai === bracketed);
}

/** Without the brackets, as readers give it. */
export const stripGS1Formatting = (value: string): string => value.replace(/\((\d+)\)/g, '$1');

function isMadeOfWholeElements(text: string): boolean {
  for (let rest = text; rest; ) {
    const fixed = fixedValueAt(rest);
    const value = fixed ? rest.slice(fixed.ai.length, fixed.ai.length + fixed.length) : '';
    if (value.length !== fixed?.length || !fixed.accepts(value)) return false;
    rest = rest.slice(fixed.ai.length + fixed.length);
  }
  return true;
}

/** Where a value ends that nothing separates from what may follow. */
function endOfOpenValue(text: string): number {
  for (let end = 1; end < text.length; end += 1) {
    if (isMadeOfWholeElements(text.slice(end))) return end;
  }
  return text.length;
}

/** The elements up to a separator or the end. */
function parseRun(run: string, isSeparated: boolean): Gs1Element[] {
  const elements: Gs1Element[] = [];
  for (let rest = run; rest; ) {
    const fixed = fixedValueAt(rest);
    const open = openIdentifierAt(rest);
    const ai = fixed?.ai ?? open ?? rest.slice(0, 2);
    const value = rest.slice(ai.length);
    const length = fixed?.length ?? (open && !isSeparated ? endOfOpenValue(value) : value.length);
    elements.push({ ai, value: value.slice(0, length) });
    rest = value.slice(length);
  }
  return elements;
}

export function parseGS1Data(data: string): Gs1Element[] {
  const runs = data.split(SEPARATOR);
  if (!data.startsWith('(')) return runs.flatMap((run) => parseRun(run, runs.length > 1));
  return runs.flatMap((run) =>
    [...run.matchAll(/\((\d+)\)([^(]+)/g)].map(([, ai = '', value = '']) => ({ ai, value })),
  );
}

/** Types that hold an article number and nothing else. */
const ARTICLE_TYPES: readonly BarcodeType[] = ['DATABAR', 'DATABARLIMITED', 'DATABARSTACKED'];

/** The value with its identifiers in brackets, where the type is drawn from that form. */
export function formatGS1ForRendering(value: string, type?: BarcodeType): string {
  const holdsArticle = type !== undefined && ARTICLE_TYPES.includes(type);
  if (value.startsWith('(') || (type && !holdsArticle && type !== BarcodeType.DATABAREXP)) return value;
  // Readers give such a code without its identifier, which goes without saying.
  if (holdsArticle && isValidITF14(value)) return `(01)${value}`;
  return parseGS1Data(value)
    .map((element) => `(${element.ai})${element.value}`)
    .join('');
}

/** Some scanners say in front of a Code 128 value that it is a GS1 one. */
export const fixGS1_128 = (value: string): string =>
  value.startsWith(SYMBOLOGY_IDENTIFIER) ? value.slice(SYMBOLOGY_IDENTIFIER.length) : value;
