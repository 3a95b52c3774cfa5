import { isObject, type PlainObject } from '@/core/util/objects';

/** Paths come from stored forms; this one would reach what all objects share. */
const UNSAFE = '__proto__';

/** A copy with one member set; stored values are frozen, so whatever lies on the way is copied, too. */
export function withValueAt(source: unknown, path: string, value: unknown): PlainObject {
  const copy = isObject(source) ? { ...source } : {};
  const [step, ...rest] = path.split('.').filter(Boolean);
  if (!step || path.split('.').includes(UNSAFE)) return copy;
  copy[step] = rest.length > 0 ? withValueAt(copy[step], rest.join('.'), value) : value;
  return copy;
}
