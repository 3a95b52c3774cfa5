/** How values are checked on their way in, and what they look like in a column or in JSON. */
import type { SqlValue } from '../driver';
import { isStructured, type Property, type Shape } from './shape';

export type Json = string | number | boolean | null | Json[] | { [name: string]: Json };

/** Stores what a link points to when need be, and answers its key; null for a deleted record. */
export type KeyOfLink = (target: Shape, value: object) => string | null;

/**
 * To `typeof`, null, dates and lists are all objects, so they are told apart first.
 */
const kindOf = (value: unknown): string =>
  value === null ? 'null' : value instanceof Date ? 'a date' : Array.isArray(value) ? 'a list' : `a ${typeof value}`;

/**
 * The message names the kind of the refused value, not its content. As it answers `never`, callers
 * can return it where a value is due.
 */
function refuse(owner: Shape, property: Property, expected: string, value: unknown): never {
  throw new TypeError(`'${owner.name}.${property.name}' takes ${expected}, not ${kindOf(value)}`);
}

/** One value, or one element of a list, as JSON holds it. */
function toElement(owner: Shape, property: Property, value: unknown, keyOf: KeyOfLink): Json {
  if (value === null || value === undefined) {
    // `toJson` passes a list's own property for each element, so an element may be null even where
    // the list is required.
    if (property.isOptional || property.isList || property.kind === 'mixed') return null;
    return refuse(owner, property, 'a value', value);
  }
  const { target } = property;
  switch (property.kind) {
    case 'string':
      return typeof value === 'string' ? value : refuse(owner, property, 'a text', value);
    case 'bool':
      return typeof value === 'boolean' ? value : refuse(owner, property, 'true or false', value);
    case 'int':
      // Fractions are cut towards zero: 3.9 is stored as 3, -3.9 as -3.
      return typeof value === 'number' && Number.isFinite(value)
        ? Math.trunc(value)
        : refuse(owner, property, 'a whole number', value);
    case 'decimal128':
    case 'float':
    case 'double': {
      // Servers send decimals as texts, to keep them exact.
      const number =
        property.kind === 'decimal128' && typeof value === 'string' && value.trim() ? Number(value) : value;
      // The text '12.50' arrives here as 12.5. A blank text was left unconverted, as `Number`
      // would make it 0, and is refused.
      return typeof number === 'number' && Number.isFinite(number)
        ? number
        : refuse(owner, property, 'a number', value);
    }
    case 'date': {
      // A plain number becomes NaN and is refused, like an invalid Date.
      const time = value instanceof Date ? value.getTime() : typeof value === 'string' ? Date.parse(value) : Number.NaN;
      return Number.isNaN(time) ? refuse(owner, property, 'a valid date', value) : time;
    }
    case 'mixed':
      return toMixed(value);
    case 'embedded':
      if (typeof value !== 'object' || !target) return refuse(owner, property, 'an object', value);
      return toObject(target, value, keyOf);
    case 'link':
      if (typeof value !== 'object' || !target) return refuse(owner, property, 'a record', value);
      return keyOf(target, value);
  }
}

/**
 * Tells a date in mixed JSON from a number: a Date at 5 ms is stored as {"$date":5} and read back
 * as a Date.
 */
const DATE_MARK = '$date';

function toMixed(value: unknown): Json {
  // Must come before the object case, where a Date has no entries and would become {}.
  if (value instanceof Date) return { [DATE_MARK]: value.getTime() };
  if (Array.isArray(value)) return value.map(toMixed);
  if (typeof value === 'object' && value !== null) {
    return Object.fromEntries(
      Object.entries(value).flatMap(([name, inner]) => (inner === undefined ? [] : [[name, toMixed(inner)]])),
    );
  }
  // What JSON can't hold, such as a function, becomes null; an undefined list element thereby
  // keeps its place.
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean' ? value : null;
}

/**
 * Lists and objects are frozen at each depth, so a change needs a new value to be assigned.
 */
export function fromMixed(json: Json): unknown {
  if (typeof json !== 'object' || json === null) return json;
  if (Array.isArray(json)) return Object.freeze(json.map(fromMixed));
  const time = json[DATE_MARK];
  if (typeof time === 'number') return new Date(time);
  return Object.freeze(Object.fromEntries(Object.entries(json).map(([name, inner]) => [name, fromMixed(inner)])));
}

/**
 * Goes by the schema's properties, so other names in the given object are dropped.
 */
function toObject(shape: Shape, value: object, keyOf: KeyOfLink): Json {
  const given = value as Record<string, unknown>;
  const json: Record<string, Json> = {};
  for (const property of shape.properties) {
    // Defaults fill in before the test for emptiness. A required null goes on to `toJson`, which
    // refuses it unless the property is mixed.
    const value = valueOrInitial(property, given[property.name]);
    // Most properties of most parts are empty.
    if ((value === undefined || value === null) && property.isOptional && !property.isList) continue;
    const inner = toJson(shape, property, value, keyOf);
    if (inner !== null) json[property.name] = inner;
  }
  return json;
}

/**
 * An explicit null is kept, without the default. A default function runs anew at each call.
 */
export function valueOrInitial(property: Property, value: unknown): unknown {
  if (value !== undefined) return value;
  return typeof property.initial === 'function' ? property.initial() : property.initial;
}

/** A property's whole value, a list included, as JSON holds it. */
export function toJson(owner: Shape, property: Property, value: unknown, keyOf: KeyOfLink): Json {
  if (!property.isList) return toElement(owner, property, value, keyOf);
  if (value === null || value === undefined) return [];
  if (!Array.isArray(value)) return refuse(owner, property, 'a list', value);
  const elements = value.map((element) => toElement(owner, property, element, keyOf));
  // Links to deleted records drop out, so later ones move up: keys a, null, b become a, b. Other
  // lists keep their nulls.
  return property.kind === 'link' ? elements.filter((key) => key !== null) : elements;
}

/** A property's value as its column holds it. */
export function toColumn(owner: Shape, property: Property, value: unknown, keyOf: KeyOfLink): SqlValue {
  // Most columns hold a text or nothing.
  if (!property.isList) {
    if (typeof value === 'string' && property.kind === 'string') return value;
    if (property.isOptional && (value === null || value === undefined)) return null;
  }
  const json = toJson(owner, property, value, keyOf);
  // Comes before the JSON text, so an empty mixed value is a null column and not the text 'null'.
  if (json === null) return null;
  // Comes before the boolean case: a mixed false is stored as the text 'false', a bool false as 0.
  if (isStructured(property)) return JSON.stringify(json);
  if (typeof json === 'boolean') return json ? 1 : 0;
  return typeof json === 'object' ? null : json;
}
