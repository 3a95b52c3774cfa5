/**
 * Some of what a record holds only this phone knows: that the person has seen it, for one. The
 * server leaves it out or empty in its rows, which replace a part whole.
 */
import { isObject } from '@/core/util/objects';

/** The part of a row with the fields that it doesn't answer as they are stored. */
export function keepMarks(part: unknown, stored: object | null | undefined, names: readonly string[]): unknown {
  if (part === undefined || !stored) return part;
  const given = isObject(part) ? part : {};
  const kept = names.flatMap((name) => {
    const value: unknown = Reflect.get(stored, name);
    return given[name] || !value ? [] : [[name, value]];
  });
  return kept.length > 0 ? { ...given, ...Object.fromEntries(kept) } : part;
}
