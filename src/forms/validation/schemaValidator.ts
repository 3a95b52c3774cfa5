/**
 * JSON Schema checks that need no code made at run time, and that take a form's values as they
 * are: an empty field holds "", null or nothing, a number field text, and some of the app's own
 * schemas say "object" where a text is stored, too.
 */
import { type OutputUnit, Validator } from '@cfworker/json-schema';
import { readTypedNumber } from '@/core/util/numbers';
import { isEmptyObj, isFilled, isObject, type PlainObject } from '@/core/util/objects';
import { canRunAway } from '@/core/util/patterns';
import type { JsonSchema } from '@/forms/definition/jsonSchema';

export interface SchemaFault {
  /** Where in the values; empty for the values as a whole. */
  readonly path: readonly string[];
  readonly keyword: string;
  /** What the schema says under that keyword. */
  readonly limit: unknown;
}

/** The app's own keywords, and texts that the library would take for schemas. */
const NOT_FOR_THE_LIBRARY: ReadonlySet<string> = new Set([
  'title',
  'titleMap',
  'description',
  'default',
  'birthDate',
  'dateAfter',
]);
const BY_NAME: ReadonlySet<string> = new Set(['properties', 'patternProperties', 'definitions', '$defs']);
const VALUES: ReadonlySet<string> = new Set(['const', 'enum', 'required']);

type Adapt = (keyword: string, value: unknown) => unknown;

/** Formats are the app's affair, and a text is welcome where a schema says "object". */
const forFormValues: Adapt = (keyword, value) => {
  if (keyword === 'format') return undefined;
  return keyword === 'type' && value === 'object' ? ['object', 'string'] : value;
};
const toTheLetter: Adapt = (_, value) => value;

/** The library runs expressions itself. One that could stop the app asks for nothing. */
const asksTooMuch = (keyword: string, value: unknown): boolean =>
  keyword === 'pattern' && typeof value === 'string' && canRunAway(value, 'u');

/** A copy, also because the library writes into what it is given, and stored forms are frozen. */
function copySchema(schema: unknown, adapt: Adapt): unknown {
  if (Array.isArray(schema)) return schema.map((member) => copySchema(member, adapt));
  if (!isObject(schema)) return schema;
  const copyMember = (keyword: string, value: unknown): unknown => {
    if (VALUES.has(keyword)) return value;
    if (!BY_NAME.has(keyword) || !isObject(value)) return copySchema(value, adapt);
    const members = Object.entries(value).filter(
      ([name]) => !(keyword === 'patternProperties' && canRunAway(name, 'u')),
    );
    return Object.fromEntries(members.map(([name, member]) => [name, copySchema(member, adapt)]));
  };
  return Object.fromEntries(
    Object.entries(schema)
      .filter(([keyword, value]) => !NOT_FOR_THE_LIBRARY.has(keyword) && !asksTooMuch(keyword, value))
      .map(([keyword, value]) => [keyword, copyMember(keyword, adapt(keyword, value))])
      .filter(([, value]) => value !== undefined),
  );
}

/** Making a validator takes far longer than using it. */
function validatorsFor(adapt: Adapt, stopsAtFirst: boolean): (schema: JsonSchema) => Validator {
  const known = new WeakMap<JsonSchema, Validator>();
  return (schema) => {
    const validator = known.get(schema) ?? new Validator(copySchema(schema, adapt) as PlainObject, '7', stopsAtFirst);
    known.set(schema, validator);
    return validator;
  };
}
const formValidatorOf = validatorsFor(forFormValues, false);
const conditionValidatorOf = validatorsFor(toTheLetter, true);

const allows = (schema: JsonSchema | undefined, type: string): boolean =>
  schema?.type === type || (Array.isArray(schema?.type) && schema.type.includes(type));

/** An agreement that nobody gave must not pass for a field left out. */
const isNullAnAnswer = (schema?: JsonSchema): boolean =>
  schema?.const !== undefined || allows(schema, 'null') || schema?.enum?.includes(null) === true;

const isBlank = (value: unknown): boolean =>
  !isFilled(value) || isEmptyObj(value) || (Array.isArray(value) && !value.length);

/** The value as the schema means it; undefined for a field that is left empty. */
export function toSchemaValue(given: unknown, schema?: JsonSchema): unknown {
  // First as it is sent: of a name or an address of blanks alone nothing is left.
  const value = typeof given === 'string' ? toSentValue(given, schema) : given;
  if (isBlank(value)) return isNullAnAnswer(schema) ? null : undefined;
  if (value instanceof Date) return Number.isNaN(value.getTime()) ? undefined : value.toISOString();
  if (typeof given === 'string') return value;
  if (typeof value === 'number' && allows(schema, 'string')) return String(value);
  // An empty row stays a row: one that must be filled in or taken away.
  if (Array.isArray(value)) return value.map((item) => toSchemaValue(item, schema?.items) ?? null);
  if (!isObject(value)) return typeof value === 'function' ? undefined : value;

  const names = new Set([...Object.keys(value), ...Object.keys(schema?.properties ?? {})]);
  const members = [...names].map((name) => [name, toSchemaValue(value[name], schema?.properties?.[name])] as const);
  return Object.fromEntries(members.filter(([, member]) => member !== undefined));
}

/** A password means its blanks, and a choice is what its schema lists. */
const isToTheLetter = (schema?: JsonSchema): boolean =>
  schema?.format === 'password' || schema?.enum !== undefined || schema?.const !== undefined;

/**
 * The values as they go out: a number field holds what was typed, and the blanks around a text, which
 * keyboards put behind what they suggest and which come along when something is pasted, are nobody's answer.
 */
export function toSentValue(value: unknown, schema?: JsonSchema): unknown {
  if (typeof value === 'string') {
    if (allows(schema, 'number') || allows(schema, 'integer')) return readTypedNumber(value) ?? value;
    return schema && !isToTheLetter(schema) ? value.trim() : value;
  }
  if (Array.isArray(value)) return value.map((item) => toSentValue(item, schema?.items));
  const properties = isObject(value) ? schema?.properties : undefined;
  if (!isObject(value) || !properties) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [name, toSentValue(member, properties[name])]),
  );
}

/** These only repeat that something below them failed. */
const WRAPPERS: ReadonlySet<string> = new Set([
  '$ref',
  'additionalProperties',
  'allOf',
  'dependencies',
  'if',
  'items',
  'patternProperties',
  'properties',
]);

const stepsOf = (pointer: string): string[] =>
  pointer
    .split('/')
    .slice(1)
    .map((step) => decodeURIComponent(step).replaceAll('~1', '/').replaceAll('~0', '~'));

const follow = (source: unknown, steps: readonly string[]): unknown =>
  steps.reduce<unknown>(
    (value, step) => (typeof value === 'object' && value !== null ? Reflect.get(value, step) : undefined),
    source,
  );

function toFaults({ keyword, keywordLocation, instanceLocation }: OutputUnit, schema: JsonSchema, value: unknown) {
  const path = stepsOf(instanceLocation);
  const limit = follow(schema, stepsOf(keywordLocation));
  const found = follow(value, path);
  if (keyword !== 'required' || !Array.isArray(limit)) {
    // An empty row of a list came as null.
    return [{ path, keyword: keyword === 'type' && found === null ? 'required' : keyword, limit }];
  }
  const missing = limit.filter((name) => !isObject(found) || !Object.hasOwn(found, name));
  return missing.map((name: unknown) => ({ path: [...path, String(name)], keyword, limit: undefined }));
}

/** Throws for a schema that the library cannot use. `value` is what `toSchemaValue` gave. */
export function findSchemaFaults(schema: JsonSchema, value: unknown): SchemaFault[] {
  return formValidatorOf(schema)
    .validate(value ?? null)
    .errors.filter(({ keyword }) => !WRAPPERS.has(keyword))
    .flatMap((error) => toFaults(error, schema, value));
}

/** To the letter, for conditions; what is absent meets none. Throws for a schema that the library cannot use. */
export function matchesSchema(schema: JsonSchema, value: unknown): boolean {
  return value !== undefined && conditionValidatorOf(schema).validate(withoutAbsent(value)).valid;
}

/** The library throws on `undefined`, also where it is only a member. */
function withoutAbsent(value: unknown): unknown {
  if (Array.isArray(value)) return value.map((item) => withoutAbsent(item) ?? null);
  if (!isObject(value)) return value instanceof Date ? value.toISOString() : value;
  const members = Object.entries(value).filter(([, member]) => member !== undefined);
  return Object.fromEntries(members.map(([name, member]) => [name, withoutAbsent(member)]));
}
