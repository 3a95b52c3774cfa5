/**
 * Record schemas, written once: the database reads them as they are, and the compiler
 * derives each record's type from the same lines.
 *
 * A JSON field is an object that the database keeps as text: `forms` lives in the text
 * property `_forms`. Accessors (stringified.ts) show the object under its plain name, so the
 * record's type has both.
 */
import { generateId } from '@/core/util/ids';
import type { ObjectSchema, PropertyDefinition, PropertyOptions } from '@/platform/database/types';
import { addJsonAccessors } from './stringified';

/** Exists for the compiler only: the type of a field's value and of a schema's records. */
declare const value: unique symbol;

export type Field<T> = PropertyDefinition & { readonly [value]: T };
export type RecordSchema<T = unknown> = ObjectSchema & {
  /** Plain names of the JSON fields. */
  readonly stringified: readonly string[];
  readonly [value]: T;
};
export type RecordOf<S extends RecordSchema> = S[typeof value];

export type JsonObject = Record<string, unknown>;

type Fields = Record<string, Field<unknown>>;
type NoFields = Record<never, never>;
type Shape<F extends Fields, J extends Fields> = {
  -readonly [K in keyof F | keyof J]: K extends keyof F
    ? F[K][typeof value]
    : K extends keyof J
      ? J[K][typeof value]
      : never;
} & { [K in keyof J & string as `_${K}`]: string | null };

const field = <T>(definition: PropertyDefinition) => definition as Field<T>;
const vary = <T>(definition: PropertyDefinition, options: Partial<PropertyOptions>) =>
  field<T>({ ...(typeof definition === 'string' ? { type: definition } : definition), ...options });

export const text = field<string>({ type: 'string' });
export const integer = field<number>({ type: 'int' });
export const double = field<number>({ type: 'double' });
export const boolean = field<boolean>({ type: 'bool' });
export const date = field<Date>({ type: 'date' });
/** Any value: text, number, flag, list or object. */
export const anything = field<unknown>({ type: 'mixed' });

/** Text that holds one of an enumeration's values. */
export const oneOf = <T extends string>(_enumeration: Readonly<Record<string, T>>) => field<T>({ type: 'string' });
/** The usual primary key: a fresh object id when the record is made without one. */
export const newId = field<string>({ type: 'string', default: generateId });

/** The field may hold no value; a new record takes `initial`, else none. */
export function optional<T>(definition: Field<T>, initial?: T): Field<T | null> {
  if (typeof definition === 'string') return field(`${definition}?`);
  return vary(definition, { optional: true, ...(initial !== undefined && { default: initial }) });
}
export const initially = <T>(initial: T, definition: Field<T>) => vary<T>(definition, { default: initial });
export const indexed = <T>(definition: Field<T>) => vary<T>(definition, { indexed: true });

/** One embedded object, or a link to a record when the schema is a record's. It may always be absent. */
export const one = <T>(schema: RecordSchema<T>) => field<T | null>(schema.name);

/** An ordered list, never absent. `list(optional(text))` may hold empty elements. */
export function list<T>(element: Field<T> | RecordSchema<T>): Field<T[]> {
  if (typeof element === 'string') return field({ type: 'list', objectType: element });
  if ('properties' in element) return field({ type: 'list', objectType: element.name });
  return field({ type: 'list', objectType: element.type, ...(element.optional && { optional: true }) });
}

/** An object kept as JSON text; `initial` is the text of a new record. */
export const json = <T = JsonObject>(initial?: string) =>
  field<T | null>({ type: 'string', optional: true, ...(initial !== undefined && { default: initial }) });

const schemas = new Map<string, RecordSchema>();

/** The schema of the objects that a field holds, when it holds objects. */
export function partOf(definition: PropertyDefinition | undefined): RecordSchema | undefined {
  const { type = '', objectType = type } = typeof definition === 'string' ? { type: definition } : { ...definition };
  return schemas.get(objectType.replace(/\?|\[\]/g, ''));
}

function build<F extends Fields, J extends Fields>(
  kind: Partial<ObjectSchema>,
  name: string,
  fields: F,
  jsonFields?: J,
) {
  const stringified = Object.keys(jsonFields ?? {});
  const texts = Object.entries(jsonFields ?? {}).map(([plain, definition]) => [`_${plain}`, definition]);
  const built = {
    name,
    ...kind,
    properties: { ...fields, ...Object.fromEntries(texts) },
    stringified,
    extend: (prototype: object) => addJsonAccessors(prototype, stringified),
  };
  const schema = built as unknown as RecordSchema<Shape<F, J>>;
  schemas.set(name, schema);
  return schema;
}

/** A record of its own, found by its first field. */
export const recordSchema = <F extends Fields, J extends Fields = NoFields>(name: string, fields: F, jsonFields?: J) =>
  build({ primaryKey: Object.keys(fields)[0] }, name, fields, jsonFields);

/** Stored inside its owner; lives and dies with it. */
export const embeddedSchema = <F extends Fields, J extends Fields = NoFields>(
  name: string,
  fields: F,
  jsonFields?: J,
) => build({ embedded: true }, name, fields, jsonFields);
