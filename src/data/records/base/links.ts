/**
 * Links from one record to others, as rows from the server bring them: the linked record's whole
 * data stands in the row.
 */
import type { Database } from '@/platform/database/types';
import type { Row } from './rows';
import { partOf, type RecordSchema } from './schema';

const linkFields = new WeakMap<RecordSchema, readonly string[]>();

/** The fields of a type that hold records of their own, and not mere parts. */
function linkFieldsOf(schema: RecordSchema): readonly string[] {
  const known = linkFields.get(schema);
  if (known) return known;
  const found = Object.entries(schema.properties).flatMap(([name, definition]) =>
    partOf(definition)?.primaryKey ? [name] : [],
  );
  linkFields.set(schema, found);
  return found;
}

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? [...value] : [value]);
const idOf = (value: unknown): unknown =>
  typeof value === 'object' && value !== null && 'id' in value ? value.id : null;

/** Those that name the record that they are of are found by that name, also when no list holds them any more. */
function findNamedAfter(database: Database, linked: RecordSchema | undefined, owner: object): readonly unknown[] {
  return linked && 'sourceId' in linked.properties
    ? [...database.objects(linked.name).filtered('sourceId == $0', idOf(owner))]
    : [];
}

/**
 * Runs `write`, which lays the row over the record, and removes the linked records that it
 * replaces. An object without an id becomes a new record at each write, and the former one would
 * stay behind for ever. Those that the row names are updated in place.
 */
export function replacingLinks<T>(
  database: Database,
  schema: RecordSchema | undefined,
  record: object | null,
  row: Row,
  write: () => T,
): T {
  const fields = record && schema ? linkFieldsOf(schema) : [];
  const replaced = fields.flatMap((field) => {
    // Stored records count, too: the row may name known ones beside new ones.
    const next = listOf(row[field]).filter((linked) => typeof linked === 'object' && linked !== null);
    if (!record || !row[field]) return [];
    const named = new Set(next.map(idOf));
    const held = next.every(idOf)
      ? findNamedAfter(database, partOf(schema?.properties[field]), record)
      : listOf(Reflect.get(record, field));
    return held.filter((linked) => idOf(linked) && !named.has(idOf(linked)));
  });
  const result = write();
  if (replaced.length > 0) database.delete(replaced);
  return result;
}
