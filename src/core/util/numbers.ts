/** The number that a number or a numeric text stands for; nothing for anything else. */
export function toNumber(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}

/**
 * Half away from zero, also where the binary number lies just below the half (1.005). Money is rounded by
 * `roundToCurrency`, which knows what can be paid.
 */
export function roundToDecimal(value: number, decimals: number): number {
  const factor = 10 ** decimals;
  return (Math.sign(value) * Math.round(Math.abs(value) * factor * (1 + Number.EPSILON))) / factor;
}

const DECIMAL_COMMA = /^([+-]?\d*),(\d*)$/;
const THOUSANDS = /^[+-]?[1-9]\d{0,2},\d{3}$/;

/**
 * The same for a number that somebody typed: their keyboard may have a comma for the decimals. "1,234"
 * could as well mean thousands, and nothing is better than a guess.
 */
export function readTypedNumber(value: unknown): number | undefined {
  const text = typeof value === 'string' ? value.trim() : value;
  return toNumber(typeof text === 'string' && !THOUSANDS.test(text) ? text.replace(DECIMAL_COMMA, '$1.$2') : text);
}

export const sumOf = (numbers: readonly number[]): number => numbers.reduce((sum, number) => sum + number, 0);
