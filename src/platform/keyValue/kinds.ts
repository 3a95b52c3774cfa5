/**
 * Values as text that remembers their kind, so that a number read as a text is absent
 * instead of nonsense. Texts stay as they are; only numbers and booleans carry a mark.
 */
export type Value = string | number | boolean;

const MARK = '\u0001';

export function encodeValue(value: Value): string {
  if (typeof value === 'string' && !value.startsWith(MARK)) return value;
  return `${MARK}${(typeof value).charAt(0)}${value}`;
}

export function decodeValue(text: string): Value {
  if (!text.startsWith(MARK)) return text;
  const kind = text.charAt(1);
  const body = text.slice(2);
  if (kind === 'n') return Number(body);
  return kind === 'b' ? body === 'true' : body;
}
