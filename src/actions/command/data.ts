/**
 * How commands read what they are given. Links, codes and filled placeholders know texts alone: "3" is a number
 * there, "false" a flag, and lists and records come as JSON. `getText` reads the texts themselves.
 */
import { toNumber } from '@/core/util/numbers';
import { getValue, isObject, objectsIn, type PlainObject, parseJson, textsIn } from '@/core/util/objects';
import { markCommands } from '../asker';

/** Nobody can say who wrote a command that came inside a text, so it gets no rights at all. */
const UNKNOWN = { open: 'code', page: '', isKept: true, isFilled: true } as const;

function valueIn(data: unknown, path: string): unknown {
  const value = getValue(data, path);
  const told = typeof value === 'string' ? parseJson(value) : undefined;
  return told === undefined ? value : markCommands(UNKNOWN, told);
}

export const numberIn = (data: unknown, path: string): number | undefined => toNumber(getValue(data, path));

export function flagIn(data: unknown, path: string): boolean | undefined {
  const value = getValue(data, path);
  if (typeof value === 'boolean') return value;
  return value === 'true' || value === 'false' ? value === 'true' : undefined;
}

export function listIn(data: unknown, path: string): readonly unknown[] | undefined {
  const value = valueIn(data, path);
  return Array.isArray(value) ? value : undefined;
}

export function recordIn(data: unknown, path: string): PlainObject | undefined {
  const value = valueIn(data, path);
  return isObject(value) ? value : undefined;
}

/** The records in a list; none where there is no list. */
export const recordsIn = (data: unknown, path: string): PlainObject[] => objectsIn(listIn(data, path));

/** The ids or other names in a list, without empty ones. */
export const namesIn = (data: unknown, path: string): string[] => textsIn(listIn(data, path));
