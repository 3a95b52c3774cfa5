/**
 * Brings data from outside (server rows, what screens entered) into the form in which a
 * record type stores it, at every depth: the schema says what each field and part holds.
 */
import { isObject } from '@/core/util/objects';
import type { PropertyDefinition } from '@/platform/database/types';
import { partOf, type RecordSchema } from './schema';
import { toJsonText } from './stringified';

/** Data of a record on its way to the database. */
export type Row = Record<string, unknown>;

/** The only `_delta` entry of a record that was deleted on the device. */
export const DELETED_MARKER = '__deleted__';

/** What matters here of a schema's fields, worked out once: thousands of rows pass after a sign-in. */
interface FieldKind {
  isDate?: boolean;
  isText?: boolean;
  isList?: boolean;
  isJson?: boolean;
  /** The type of the objects in the field. */
  part?: RecordSchema;
}
const kinds = new WeakMap<RecordSchema, ReadonlyMap<string, FieldKind>>();

function kindsOf(schema: RecordSchema): ReadonlyMap<string, FieldKind> {
  const known = kinds.get(schema);
  if (known) return known;
  const kindOf = (definition: PropertyDefinition): FieldKind => {
    const type = typeof definition === 'string' ? definition : definition.type;
    return { isDate: type === 'date', isText: type === 'string', isList: type === 'list', part: partOf(definition) };
  };
  const fields = new Map(Object.entries(schema.properties).map(([name, definition]) => [name, kindOf(definition)]));
  for (const name of schema.stringified) fields.set(name, { isJson: true });
  kinds.set(schema, fields);
  return fields;
}

/** Applies `prepare` to each object in a field of parts. What is stored already has its form and stays. */
function eachPart(value: unknown, prepare: (part: Row) => Row): unknown {
  if (Array.isArray(value)) return value.map((element) => eachPart(element, prepare));
  return isObject(value) ? prepare(value) : value;
}

function toDate(value: string | number): Date | null {
  const time = new Date(value);
  return Number.isNaN(time.getTime()) ? null : time;
}

/** A copy with dates for texts and numbers of time (none for an unreadable one) and empty lists for null. */
export function withStoredTypes(schema: RecordSchema, data: object): Row {
  const fields = kindsOf(schema);
  const row: Row = {};
  for (const [name, value] of Object.entries(data)) {
    if (value === undefined) continue;
    const { isDate, isList, part } = fields.get(name) ?? {};
    if (isDate && (typeof value === 'string' || typeof value === 'number')) row[name] = toDate(value);
    else if (isList && value === null) row[name] = [];
    else row[name] = part ? eachPart(value, (inner) => withStoredTypes(part, inner)) : value;
  }
  return row;
}

/** A copy with the texts of JSON fields. Translations and the like, objects in a text field, become text, too. */
export function withJsonTexts(schema: RecordSchema, data: Row): Row {
  const fields = kindsOf(schema);
  const row: Row = {};
  for (const [name, value] of Object.entries(data)) {
    const { isJson, isText, part } = fields.get(name) ?? {};
    if (isJson) row[`_${name}`] = toJsonText(value);
    else if (isText && (isObject(value) || Array.isArray(value))) row[name] = JSON.stringify(value);
    else row[name] = part ? eachPart(value, (inner) => withJsonTexts(part, inner)) : value;
  }
  return row;
}

/** Never a change that the device made. */
const UNTRACKED = ['id', 'modifiedAt', '_delta'];
/** No changes either when a record is made. */
const BOOKKEEPING = [...UNTRACKED, 'createdAt', 'deletedAt', 'lastSyncedAt', '_upload', '_model'];

/** The list with the fields of the row, each once: a JSON field goes by its plain name, however it was given. */
function withFields(
  delta: readonly string[],
  schema: RecordSchema | undefined,
  row: Row,
  except: readonly string[],
): string[] {
  const names = Object.keys(row).filter((name) => !except.includes(name));
  const plainNames = names.map((name) => {
    const plain = name.replace(/^_/, '');
    return schema?.stringified.includes(plain) ? plain : name;
  });
  return [...new Set([...delta, ...plainNames])];
}

/**
 * What a record made from the row has to upload. The row may mean a known record: what that one
 * still had to upload stays listed, or the server's next row would undo it.
 */
export function deltaAfterCreate(schema: RecordSchema | undefined, row: Row, delta: readonly string[] = []): string[] {
  const isRestored = row.deletedAt === null;
  const pending = delta.filter((name) => !(isRestored && name === DELETED_MARKER));
  return withFields(pending, schema, row, BOOKKEEPING);
}

/** What a record has to upload after the changes. */
export const deltaAfterUpdate = (
  schema: RecordSchema | undefined,
  changes: Row,
  delta: readonly string[] = [],
): string[] => withFields(delta, schema, changes, UNTRACKED);

/** A server row without the fields that were changed on the device and still wait for their upload. */
export function withoutLocalChanges(row: Row, delta: readonly string[]): Row {
  const local = new Set(delta.flatMap((name) => (name === DELETED_MARKER ? 'deletedAt' : [name, `_${name}`])));
  return Object.fromEntries(Object.entries(row).filter(([name]) => !local.has(name)));
}
