/**
 * An amount as it is typed. Keyboards give a point or a comma, whatever the region writes; either
 * parts the decimals. Thousands are only grouped once nobody types, or a deleted digit would turn
 * "1,234" into "1,23".
 */
import { formatNumber } from '@/core/money/money';

/** A number keeps no more digits exactly. */
const MOST_DIGITS = 15;

const decimalSign = (): string => formatNumber(1.5).charAt(1);

/** `before` tells a pasted text, which may have grouped thousands, from one more key. */
export function readAmount(typed: string, precision: number, before = ''): { text: string; amount: number | null } {
  const signs = typed.match(/[.,]/g) ?? [];
  const last = Math.max(typed.lastIndexOf('.'), typed.lastIndexOf(','));
  const isPasted = Math.abs(typed.length - before.length) > 1;
  const isRepeated = signs.length > 1 && new Set(signs).size === 1;
  const groupsOnly = isPasted && (isRepeated || (signs.length === 1 && /[.,]\d{3}$/.test(typed)));
  const hasDecimals = last >= 0 && !groupsOnly;

  const whole = (hasDecimals ? typed.slice(0, last) : typed).replace(/\D/g, '').replace(/^0+(?=\d)/, '');
  const decimals = hasDecimals ? typed.slice(last).replace(/\D/g, '').slice(0, precision) : '';
  const kept = whole.slice(0, MOST_DIGITS - precision);
  const hasSign = hasDecimals && precision > 0;
  const text = (kept || (hasSign ? '0' : '')) + (hasSign ? decimalSign() + decimals : '');
  return { text, amount: text ? Number(`${kept || 0}.${decimals || 0}`) : null };
}

/** To go on typing, as the person would have typed it. */
export const editedText = (amount: number, precision: number): string =>
  formatNumber(amount, undefined, { useGrouping: false, maximumFractionDigits: precision });

export const shownText = (amount: number, precision: number): string =>
  formatNumber(amount, undefined, { minimumFractionDigits: precision, maximumFractionDigits: precision });
