/**
 * Objects that the database keeps as JSON text, and copies of records that outlive them.
 *
 * The field `forms` is stored as text in `_forms`, and accessors let screens and services read and write it as an
 * object. Records have them from the database on; objects inside a record get them from whoever hands them out.
 */
import { logger } from '@/core/log/logger';
import { isObject } from '@/core/util/objects';
import type { Stored } from '@/platform/database/types';
import { memberOf } from './members';

const log = logger('StringifiedFields');

type Fields = readonly string[];

/** Which fields of an object are JSON text, and the same for the objects inside it. */
export interface StringifyConfig {
  stringifyObjects: Fields;
  nestedConfigs?: StringifyConfigs;
}
type StringifyConfigs = Readonly<Record<string, StringifyConfig>>;

const NOTHING = Symbol('unreadable');

function parse(text: unknown): unknown {
  if (typeof text !== 'string') return null;
  try {
    return JSON.parse(text);
  } catch {
    return NOTHING;
  }
}

/** Text that already is the JSON of an object or a list stays as it is. */
export function toJsonText(value: unknown): string | null {
  if (value === null || value === undefined) return null;
  if (typeof value === 'string' && /^\s*[[{]/.test(value) && parse(value) !== NOTHING) return value;
  return JSON.stringify(value);
}

/** In development a parsed object is frozen: a change made to it in place would never be stored. */
function frozenInDevelopment<T>(value: T): T {
  if (process.env.NODE_ENV === 'production' || typeof value !== 'object' || value === null) return value;
  Object.values(value).forEach(frozenInDevelopment);
  return Object.freeze(value);
}

/** What a record's texts were last parsed to. */
const parsedFields = new WeakMap<object, Map<string, { text: unknown; value: unknown }>>();

/** The same object as long as the text is the same, so that components can compare it. */
function readField(record: object, field: string): unknown {
  const text: unknown = Reflect.get(record, `_${field}`);
  const fields = parsedFields.get(record) ?? new Map<string, { text: unknown; value: unknown }>();
  const last = fields.get(field);
  if (last?.text === text) return last?.value ?? null;

  const value = parse(text);
  if (value === NOTHING) log.warn('Unreadable JSON field', { field });
  const readable = value === NOTHING ? null : frozenInDevelopment(value);
  parsedFields.set(record, fields.set(field, { text, value: readable }));
  return readable;
}

/** Lets a stored record or embedded object show its JSON fields as objects; harmless to repeat. */
export function setupLazyStringifyObjectsWrappers(record: object | null | undefined, fields: Fields): void {
  // Stored objects of a type share their prototype: the accessors are made once a type.
  if (record) addJsonAccessors(isObject(record) ? record : Object.getPrototypeOf(record), fields);
}

/** For this object and all that inherit from it. */
export function addJsonAccessors(target: object, fields: Fields): void {
  for (const field of fields) {
    if (field in target) continue;
    Object.defineProperty(target, field, {
      configurable: true,
      get(this: object) {
        return readField(this, field);
      },
      set(this: object, value: unknown) {
        Reflect.set(this, `_${field}`, toJsonText(value));
      },
    });
  }
}

/** A deep copy of plain data without its undefined members. Stored records in it stay themselves: they are links. */
export function copyRow(data: object): Record<string, unknown> {
  const given = Object.entries(data).filter(([, value]) => value !== undefined);
  return Object.fromEntries(given.map(([name, value]) => [name, copyValue(value)]));
}

function copyValue(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(copyValue);
  return isObject(value) ? copyRow(value) : value;
}

/** A plain copy of a record or an embedded object that stays usable when the original is gone. */
export function toPlainObject<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  return copyRow('toJSON' in value && typeof value.toJSON === 'function' ? value.toJSON() : value) as T;
}

function withObjects(row: object, { stringifyObjects, nestedConfigs = {} }: StringifyConfig) {
  const plain: Record<string, unknown> = { ...row };
  for (const field of stringifyObjects) {
    if (!(`_${field}` in plain)) continue;
    const value = parse(plain[`_${field}`]);
    // An unreadable text is left out: sent as null, it would erase what the server has.
    if (value !== NOTHING) plain[field] = value;
    delete plain[`_${field}`];
  }
  for (const [field, config] of Object.entries(nestedConfigs)) {
    const convert = (part: unknown) => (isObject(part) ? withObjects(part, config) : part);
    const value = plain[field];
    if (field in plain) plain[field] = Array.isArray(value) ? value.map(convert) : convert(value);
  }
  return plain;
}

/** A record as it is uploaded: a plain copy with its JSON fields as objects under their plain names. */
export function serializeForSync(
  record: object,
  stringifyObjects: Fields = [],
  nestedConfigs?: StringifyConfigs,
): Record<string, unknown> {
  return withObjects(toPlainObject(record), { stringifyObjects, nestedConfigs });
}

/** The same copy for code that works on after the record changed, was deleted or its database closed. */
export function detachEntity<T>(
  record: Stored<T> | null | undefined,
  stringifyObjects: Fields = [],
  nestedConfigs?: StringifyConfigs,
): T | null {
  return record ? (serializeForSync(record, stringifyObjects, nestedConfigs) as T) : null;
}

/** A record's field without ties to the database. */
export function plainValue(record: object, field: string): unknown {
  const value: unknown = Reflect.get(record, field);
  return Array.isArray(value) ? value.map(toPlainObject) : toPlainObject(value);
}

/**
 * What is stored in a field, for comparisons; objects are kept as text under a name of their own. "formData.email" is a
 * member of one, "emailList.e1" a thing in a list.
 */
export function fieldAsText(record: Readonly<Record<string, unknown>>, name: string): string | undefined {
  const [field = name, ...rest] = name.split('.');
  const value = field in record ? record[field] : record[`_${field}`];
  if (rest.length === 0) return JSON.stringify(value);
  return JSON.stringify(memberOf(parse(value) ?? value, rest.join('.')));
}
