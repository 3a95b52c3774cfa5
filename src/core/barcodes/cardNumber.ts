/**
 * A card number as it is printed on the card.
 *
 * Card masters give masks for it: "#" takes the next character of the number, "^#" skips one, all
 * else is a separator. The pattern at the same place says which numbers a mask is for.
 */
import { logger } from '@/core/log/logger';
import { compilePattern } from './patterns';

const log = logger('CardNumber');

type Texts = readonly string[] | null | undefined;

const SEPARATORS = /[\s`~!@#$%^&*()_|+\-=?;:'",.<>{}[\]\\/]/g;

export const cleanseCardNumber = (number: string): string => number.replace(SEPARATORS, '');

/** Loses nothing of the number: what the mask has no place for follows as it is. */
export function formatCardNumber(number: string, mask: string | undefined): string {
  if (!number || !mask) return number;
  const lastPlace = mask.lastIndexOf('#');
  const showsAny = /(?:^|[^^])#/.test(mask);
  let rest = number;
  let text = '';
  for (const { 0: token, index } of mask.matchAll(/\^#|[^^]/g)) {
    // A separator after the last character, or before nothing but what the mask leaves over, separates nothing.
    if (!rest) break;
    if (token === '#') text += rest.charAt(0);
    else if (token !== '^#' && (showsAny || index < lastPlace)) text += token;
    if (token.endsWith('#')) rest = rest.slice(1);
  }
  return text + rest;
}

/** How many digits the pattern asks for at least; failing that, how many its mask has room for. */
function minimumLength(pattern: string, mask = ''): number {
  const [, ...bounds] = /\\d\{(\d+)(?:,(\d+))?\}/.exec(pattern) ?? [];
  const asked = Math.min(...bounds.filter(Boolean).map(Number));
  return Number.isFinite(asked) && asked > 0 ? asked : mask.split('#').length - 1;
}

/** While a number is typed no pattern matches yet: the longest whose half it has reached. */
function indexOfNearest(number: string, patterns: readonly string[], masks: readonly string[]): number {
  const lengths = patterns.map((pattern, index) => ({ index, length: minimumLength(pattern, masks[index]) }));
  const longestFirst = lengths.sort((a, b) => b.length - a.length);
  return longestFirst.find(({ length }) => number.length > Math.max(3, length / 2))?.index ?? 0;
}

export function findBestFormat(number: string, patterns: Texts, masks: Texts): string | undefined {
  const [first] = masks ?? [];
  if (!number || !patterns?.length || !masks?.length) return first || undefined;
  const matching = patterns.findIndex((pattern) => compilePattern(pattern, log, 'Invalid pattern')?.exec(number)?.[0]);
  const index = matching >= 0 ? matching : indexOfNearest(number, patterns, masks);
  return (masks[index] ?? first) || undefined;
}

export const formatCardNumberForDisplay = (number: string, patterns: Texts, masks: Texts): string =>
  formatCardNumber(number, findBestFormat(number, patterns, masks));
