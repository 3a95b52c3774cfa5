/**
 * An amount as it is typed. Keyboards give a point or a comma, whatever the region writes; either
 * can part the decimals. Thousands are only grouped once nobody types, or a deleted digit would turn
 * "1,234" into "1,23".
 */
import { formatNumber } from '@/core/money/money';

/** A number keeps no more digits exactly. */
const MOST_DIGITS = 15;

const decimalSign = (): string => formatNumber(1.5).charAt(1);

const SIGNS: Readonly<Partial<Record<string, string>>> = { '．': '.', '。': '.', '٫': '.', '，': ',', '、': ',' };

/** Japanese and Arabic keyboards have digits and signs of their own. */
const toLatin = (typed: string): string =>
  typed
    .replace(/[０-９٠-٩۰-۹]/g, (digit) => String(digit.charCodeAt(0) % 16))
    .replace(/[．。٫，、]/g, (sign) => SIGNS[sign] ?? sign);

/** "1e3" or "S$5 to S$8": nobody can say which amount is meant. */
const isSeveral = (latin: string): boolean =>
  latin
    .split(/\d+/)
    .slice(1, -1)
    .some((between) => /[\p{L}\p{Sc}]/u.test(between));

/**
 * A sign with one or two digits behind it parts the decimals, thousands have three. `before` tells a pasted text from
 * one more key: who types one digit too many behind the region's own decimal sign means no thousands.
 */
export function readAmount(typed: string, precision: number, before = ''): { text: string; amount: number | null } {
  const latin = toLatin(typed);
  const signs = latin.match(/[.,]/g) ?? [];
  const isPasted = Math.abs(typed.length - before.length) > 1;
  if (isPasted && isSeveral(latin)) return readAmount(before, precision, before);
  const at = isPasted ? Math.max(latin.lastIndexOf('.'), latin.lastIndexOf(',')) : latin.search(/[.,]/);
  const sign = latin.charAt(at);
  const behind = latin.slice(at).replace(/\D/g, '');
  const mayGroup = precision === 0 || sign !== decimalSign() || (isPasted && precision < 3);
  const isRepeated = isPasted && signs.length > 1 && new Set(signs).size === 1;
  // Nothing in front of it is no thousands.
  const isGroup = signs.length === 1 && behind.length === 3 && /[1-9]/.test(latin.slice(0, at));
  const groupsOnly = isRepeated || (isGroup && mayGroup);
  const hasDecimals = at >= 0 && !groupsOnly;

  const whole = (hasDecimals ? latin.slice(0, at) : latin).replace(/\D/g, '').replace(/^0+(?=\d)/, '');
  const kept = whole.slice(0, MOST_DIGITS - precision);
  const decimals = hasDecimals ? behind.slice(0, precision) : '';
  // What is being typed stays as it is: "1,20" may become "1,200".
  const shown = isPasted ? decimals && decimalSign() + decimals : sign + behind.slice(0, precision || 2);
  const text = hasDecimals ? (kept || '0') + shown : kept;
  return { text, amount: text ? Number(`${kept || 0}.${decimals || 0}`) : null };
}

/**
 * For entries into which digits come from the right, as on a till: 1, 2, 5 makes 1.25. Whoever types a decimal sign
 * all the same means it. Answers what to go on typing with, and the amount in its smallest unit.
 */
export function readTill(typed: string, precision: number, before = ''): { text: string; digits: string } {
  const { text, amount } = readAmount(typed, precision, before);
  if (!/[.,]/.test(toLatin(typed))) return { text, digits: text };
  const digits = String(Math.round((amount ?? 0) * 10 ** precision));
  return { text: /[.,]/.test(text) ? text : digits, digits };
}

/** To go on typing, as the person would have typed it. */
export const editedText = (amount: number, precision: number): string =>
  formatNumber(amount, undefined, { useGrouping: false, maximumFractionDigits: precision });

export const shownText = (amount: number, precision: number): string =>
  formatNumber(amount, undefined, { minimumFractionDigits: precision, maximumFractionDigits: precision });
