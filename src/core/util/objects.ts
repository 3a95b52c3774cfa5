/** Helpers for values of unknown content: settings, templates, server data. */

export type PlainObject = Record<string, unknown>;

declare const SEAL: unique symbol;
/**
 * Data in which a text can stand for a number, a flag or a record. They have readers of their own, and the compiler keeps
 * the helpers here from them.
 */
export interface Sealed {
  readonly [SEAL]: true;
}
type Open<Source> = Source extends Sealed ? never : Source;

/** True for an error object, also one made in another JavaScript realm. */
export function isError(value: unknown): value is Error {
  return value instanceof Error || Object.prototype.toString.call(value) === '[object Error]';
}

/** True for a record: neither null nor a list, nor an instance of a class (a date, an error, a live record). */
export function isObject(value: Sealed | null | undefined): value is never;
export function isObject(value: unknown): value is PlainObject;
export function isObject(value: unknown): value is PlainObject {
  if (typeof value !== 'object' || value === null) return false;
  const prototype: unknown = Object.getPrototypeOf(value);
  // Not compared with our own Object.prototype: a record made in another realm has another one.
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}

/** Undefined for a text that is no JSON. */
export function parseJson(text: string | null | undefined): unknown {
  try {
    return JSON.parse(text ?? '');
  } catch {
    return undefined;
  }
}

/** The records in a list; none when the value is no list. */
export const objectsIn = (value: unknown): PlainObject[] => (Array.isArray(value) ? value.filter(isObject) : []);

/** The texts in a list, without empty ones; none when the value is no list. */
export const textsIn = (value: unknown): string[] =>
  Array.isArray(value) ? value.filter((item): item is string => typeof item === 'string' && item !== '') : [];

export const isGiven = <T>(value: T): value is NonNullable<T> => value !== undefined && value !== null;

/** False for what an empty field of a form can hold. */
export const isFilled = (value: unknown): boolean => value !== undefined && value !== null && value !== '';

export function isEmptyObj(value: unknown): boolean {
  return isObject(value) && Object.keys(value).length === 0;
}

/**
 * A new object with `overlay` laid over `base`: records merge key by key at every depth, any
 * other value of the overlay (a list, too) replaces the one below. Neither argument changes.
 */
export function mergeObject<Base extends object, Overlay extends object>(
  base: Base | null | undefined,
  overlay: Overlay | null | undefined,
): Base & Overlay {
  const merged: PlainObject = { ...base };
  for (const [key, value] of Object.entries(overlay ?? {})) {
    // Assigned, it would replace the prototype of the result; JSON from a server can hold it.
    if (key === '__proto__') continue;
    const below = Object.hasOwn(merged, key) ? merged[key] : undefined;
    merged[key] = isObject(value) ? mergeObject(isObject(below) ? below : {}, value) : value;
  }
  return merged as Base & Overlay;
}

/** The value at a dotted path ("card.owner.name", "items.0.sku"), nothing where a step is missing. */
export function getValue<Source>(source: Open<Source>, path: string): unknown {
  return path.split('.').reduce<unknown>((value, key) => {
    if (typeof value !== 'object' || value === null) return undefined;
    return Reflect.get(value, key);
  }, source);
}

interface Kinds {
  text: string;
  number: number;
  flag: boolean;
  object: PlainObject;
  list: readonly unknown[];
}

const KINDS: { readonly [Kind in keyof Kinds]: (value: unknown) => value is Kinds[Kind] } = {
  text: (value) => typeof value === 'string',
  number: (value) => typeof value === 'number',
  flag: (value) => typeof value === 'boolean',
  object: isObject,
  list: Array.isArray,
};

/** The value at a path if it is of the kind: the way to read replies and whatever else comes from outside. */
export function getField<Kind extends keyof Kinds, Source>(
  source: Open<Source>,
  path: string,
  kind: Kind,
): Kinds[Kind] | undefined {
  const value = getValue(source, path);
  return KINDS[kind](value) ? value : undefined;
}

export const getText = <Source>(source: Open<Source>, path: string): string | undefined =>
  getField(source, path, 'text');

export const asText = (value: unknown): string | undefined => (typeof value === 'string' ? value : undefined);

/** Nothing for an empty text, too: servers write one where there is none. */
export const filledText = (value: unknown): string | undefined => asText(value) || undefined;

export const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

export const without = (record: PlainObject, ...names: readonly string[]): PlainObject =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name)));

export const isThenable = (value: unknown): value is PromiseLike<unknown> =>
  typeof value === 'object' && value !== null && 'then' in value && typeof value.then === 'function';
