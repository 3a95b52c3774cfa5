/**
 * Brings data from outside (server rows, what screens entered) into the form in which a
 * record type stores it, at every depth: the schema says what each field and part holds.
 */
import { readTime } from '@/core/time/readTime';
import { isObject } from '@/core/util/objects';
import { cleanName } from '@/core/util/text';
import { withMembers } from './members';
import { partOf, type RecordSchema } from './schema';
import { toJsonText } from './stringified';

/** Data of a record on its way to the database. */
export type Row = Record<string, unknown>;

/** The only `_delta` entry of a record that was deleted on the device. */
export const DELETED_MARKER = '__deleted__';

/** The fields whose values may come in another form, worked out once: thousands of rows pass after a sign-in. */
interface Forms {
  dates: string[];
  lists: string[];
  numberLists: string[];
  texts: string[];
  parts: Array<readonly [name: string, part: RecordSchema]>;
  /** What is kept as JSON text, and under which name. */
  documents: Array<readonly [name: string, storedAs: string]>;
  /** Where somebody else stands, whose name is theirs to choose. */
  people: string[];
}
const forms = new WeakMap<RecordSchema, Forms>();

const NUMBERS: ReadonlySet<string> = new Set(['int', 'double']);
const PEOPLE = ['sharer', 'recipient'];

function formsOf(schema: RecordSchema): Forms {
  const known = forms.get(schema);
  if (known) return known;
  const documents = schema.stringified.map((name) => [name, `_${name}`] as const);
  const people = PEOPLE.filter((name) => name in schema.properties || schema.stringified.includes(name));
  const made: Forms = { dates: [], lists: [], numberLists: [], texts: [], parts: [], documents, people };
  for (const [name, definition] of Object.entries(schema.properties)) {
    const { type, objectType = '' } = typeof definition === 'string' ? { type: definition } : definition;
    const part = partOf(definition);
    if (type === 'date') made.dates.push(name);
    if (type === 'list') made.lists.push(name);
    if (NUMBERS.has(objectType)) made.numberLists.push(name);
    if (type === 'string') made.texts.push(name);
    if (part) made.parts.push([name, part]);
  }
  forms.set(schema, made);
  return made;
}

function toDate(value: string | number): Date | null {
  const time = new Date(readTime(value));
  return Number.isNaN(time.getTime()) ? null : time;
}

/** Servers write some numbers as texts, to keep them exact. None when one of them can't be read: their places count. */
export function toNumbers(values: readonly unknown[]): number[] {
  const numbers = values.map((value) => (typeof value === 'string' && value.trim() ? Number(value) : value));
  return numbers.every((number): number is number => Number.isFinite(number)) ? numbers : [];
}

// Both change the copy that they are given, and touch only what needs it: most fields never do.

function setStoredTypes(schema: RecordSchema, row: Row): Row {
  const { dates, lists, numberLists, parts, people } = formsOf(schema);
  for (const name of dates) {
    const value = row[name];
    if (typeof value === 'string' || typeof value === 'number') row[name] = toDate(value);
  }
  for (const name of lists) if (row[name] === null) row[name] = [];
  for (const name of numberLists) {
    const value = row[name];
    if (Array.isArray(value)) row[name] = toNumbers(value);
  }
  for (const [name] of parts) {
    const value = row[name];
    // Whoever shows the parts reads fields of each.
    if (Array.isArray(value) && value.includes(null)) row[name] = value.filter((part) => part !== null);
  }
  for (const name of people) {
    const value = row[name];
    if (isObject(value) && typeof value.name === 'string') row[name] = { ...value, name: cleanName(value.name) };
  }
  return row;
}

function setJsonTexts(schema: RecordSchema, row: Row): Row {
  const { texts, parts, documents } = formsOf(schema);
  for (const [name, storedAs] of documents) {
    const value = row[name];
    if (value === undefined) continue;
    row[storedAs] = toJsonText(value);
    row[name] = undefined;
  }
  for (const name of texts) {
    const value = row[name];
    if (isObject(value) || Array.isArray(value)) row[name] = JSON.stringify(value);
  }
  for (const [name, part] of parts) if (row[name]) row[name] = storedPart(part, row[name]);
  return row;
}

/** What is stored already has its form and stays. */
function storedPart(part: RecordSchema, value: unknown): unknown {
  if (Array.isArray(value)) return value.map((element) => storedPart(part, element));
  return isObject(value) ? setJsonTexts(part, setStoredTypes(part, { ...value })) : value;
}

/** A copy with dates for texts and numbers of time (none for an unreadable one) and empty lists for null. */
export function withStoredTypes(schema: RecordSchema, data: object): Row {
  const row = { ...data };
  if (!Object.values(row).includes(undefined)) return setStoredTypes(schema, row);
  return setStoredTypes(schema, Object.fromEntries(Object.entries(row).filter(([, value]) => value !== undefined)));
}

/**
 * A copy with the texts of JSON fields. Translations and the like, objects in a text field, become
 * text, too, and the objects in the fields of parts get their stored form at every depth.
 */
export const withJsonTexts = (schema: RecordSchema, data: Row): Row => setJsonTexts(schema, { ...data });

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

/**
 * The members of an object, or the things in a list by their ids, that were changed here. Each is listed as
 * "formData.email" behind the name of the field, which is all that some servers know; without any the field was
 * changed as a whole.
 */
export const changedMembers = (delta: readonly string[], field: string): string[] =>
  delta.filter((name) => name.startsWith(`${field}.`)).map((name) => name.slice(field.length + 1));

/** The list with the field as a whole in place of its members. */
export const withoutMembers = (delta: readonly string[], field: string): string[] =>
  delta.filter((name) => !name.startsWith(`${field}.`));

const isWhole = (delta: readonly string[], field: string): boolean =>
  delta.includes(field) && changedMembers(delta, field).length === 0;

const idOf = (thing: unknown): string => (isObject(thing) && typeof thing.id === 'string' ? thing.id : '');

/** What can be changed and sent by itself. Null where things in a list can't be told apart. */
function membersOf(value: unknown): Row | null {
  if (!Array.isArray(value)) return isObject(value) ? value : null;
  const things = new Map(value.map((thing) => [idOf(thing), thing]));
  return things.size === value.length && !things.has('') ? Object.fromEntries(things) : null;
}

/** Whether the things that both lists have stand in another order: no single one of them says so. */
function isReordered(before: unknown, after: unknown): boolean {
  if (!Array.isArray(before) || !Array.isArray(after)) return false;
  const orderOf = (list: unknown[], other: unknown[]) => {
    const known = new Set(other.map(idOf));
    return JSON.stringify(list.map(idOf).filter((id) => known.has(id)));
  };
  return orderOf(before, after) !== orderOf(after, before);
}

/** The list after the field's value has changed from one to the other. */
export function withChangedMembers(delta: readonly string[], field: string, before: unknown, after: unknown): string[] {
  const [old, present] = [membersOf(before), membersOf(after)];
  if (isWhole(delta, field) || !old || !present || isReordered(before, after))
    return [...new Set([...withoutMembers(delta, field), field])];
  const names = Object.keys({ ...old, ...present });
  const changed = names.filter((name) => JSON.stringify(old[name]) !== JSON.stringify(present[name]));
  return changed.length > 0
    ? [...new Set([...delta, field, ...changed.map((name) => `${field}.${name}`)])]
    : [...delta];
}

/** Whether a later list has the change as well: the same member, or the whole field. */
export const isOvertaken = (name: string, since: readonly string[]): boolean =>
  isWhole(since, name.replace(/\..*/s, '')) || (name.includes('.') && since.includes(name));

/** Both lists in one. What one of them has as a whole stays whole. */
export function joinedDeltas(one: readonly string[], other: readonly string[]): string[] {
  const all = [...new Set([...one, ...other])];
  return all.filter((field) => isWhole(one, field) || isWhole(other, field)).reduce(withoutMembers, all);
}

/** The things of a list, of which some are as the other list has them. */
function withThingsOf(things: readonly unknown[], others: readonly unknown[], ids: readonly string[]): unknown[] {
  if (!membersOf(things)) return [...others];
  const isChanged = (thing: unknown): boolean => ids.includes(idOf(thing));
  const changed = others.filter(isChanged);
  const next = things.flatMap((thing) =>
    isChanged(thing) ? changed.filter((other) => idOf(other) === idOf(thing)) : [thing],
  );
  return [...next, ...changed.filter((thing) => !next.includes(thing))];
}

/** The object or list with some members as the other one has them, or without those that it lacks. */
export const withMembersOf = (members: unknown, other: unknown, names: readonly string[]): Row | unknown[] =>
  Array.isArray(other)
    ? withThingsOf(Array.isArray(members) ? members : [], other, names)
    : withMembers(members, other, names);

/** What is left when some of the changes have arrived. A field is done with the last of its members. */
export function deltaAfterUpload(delta: readonly string[], isSent: (field: string) => boolean): string[] {
  const left = delta.filter((name) => !isSent(name));
  const isDone = (name: string) => changedMembers(delta, name).length > 0 && changedMembers(left, name).length === 0;
  return left.filter((name) => !isDone(name));
}

const storedNames = (field: string): string[] => (field === DELETED_MARKER ? ['deletedAt'] : [field, `_${field}`]);

/**
 * A server row without the fields that were changed on the device and still wait for their upload. Where only members
 * were changed, the model has laid them over the row.
 */
export function withoutLocalChanges(row: Row, delta: readonly string[]): Row {
  const whole = delta.filter((name) => changedMembers(delta, name).length === 0);
  const local = new Set(whole.flatMap(storedNames));
  return Object.fromEntries(Object.entries(row).filter(([name]) => !local.has(name)));
}

/** What a record still has to upload when a server row has replaced its values: all that the row does not carry. */
export const deltaAfterReplacement = (row: Row, delta: readonly string[] = []): string[] =>
  delta.filter(
    (field) => changedMembers(delta, field).length > 0 || storedNames(field).every((name) => row[name] === undefined),
  );
