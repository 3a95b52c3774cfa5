/**
 * Some of what a record holds only this phone knows: that the person has seen it, for one. The
 * server leaves it out or empty in its rows, which replace a part whole.
 */
import { isObject } from '@/core/util/objects';

const timeOf = (mark: unknown): number => new Date(mark as string | Date).getTime() || 0;

/** The part of a row with the moments that it leaves out, or has earlier, as they are stored: none is taken back. */
export function keepMarks(part: unknown, stored: object | null | undefined, names: readonly string[]): unknown {
  if (part === undefined || !stored) return part;
  const given = isObject(part) ? part : {};
  const kept = names.flatMap((name) => {
    const value: unknown = Reflect.get(stored, name);
    return timeOf(given[name]) >= timeOf(value) ? [] : [[name, value]];
  });
  return kept.length > 0 ? { ...given, ...Object.fromEntries(kept) } : part;
}
