/** The address of a brand's page, as its widget puts it together. */
import { isObject, type PlainObject } from '@/core/util/objects';

/** What holds while the card can be used, and once it has ended. */
export function withValidity(param: PlainObject, endTime: Date | null | undefined, now = new Date()): PlainObject {
  const { valid, expired } = param;
  if (isObject(valid) && (!endTime || endTime > now)) return { ...param, ...valid };
  return isObject(expired) && endTime && endTime < now ? { ...param, ...expired } : param;
}

const namesIn = (address: string): Set<string> =>
  new Set([...address.replace(/^[^?]*\??/, '').matchAll(/(?:^|&)([^=&#]+)/g)].map(([, name = '']) => name));

function joinerAfter(address: string): string {
  if (address.endsWith('?') || address.endsWith('&')) return '';
  if (address.includes('?')) return '&';
  return address.endsWith('/') ? '?' : '/?';
}

/** Names that the address has already stay as they are there. */
export function withQuery(address: string, query: unknown, isEncoded = true): string {
  const known = namesIn(address);
  const write = (value: unknown) => (isEncoded ? encodeURIComponent(String(value)) : String(value));
  const pairs = Object.entries(isObject(query) ? query : {})
    .filter(([name, value]) => value !== null && value !== undefined && !known.has(encodeURIComponent(name)))
    .map(([name, value]) => `${write(name)}=${write(value)}`);
  return address && pairs.length > 0 ? address + joinerAfter(address) + pairs.join('&') : address;
}
