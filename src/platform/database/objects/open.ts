/** Opens a database file: lays out a new one, brings an older one up to date, refuses a foreign one. */
import type { SqlConnection, SqlValue } from '../driver';
import { DATABASE_FILE_DAMAGED, type Database, type DatabaseConfig, type ObjectSchema } from '../types';
import { ObjectDatabase } from './database';
import { quote } from './query/compile';
import { describeSchemas, forEachList, type Property, readSchemas, type Shape } from './shape';
import { Table } from './table';

/** Marks a SQLite file as ours: "Orvk". */
const APPLICATION_ID = 0x4f72766b;
/** Holds one row: the version and the schemas that the tables were made for. */
const SCHEMA_TABLE = '"$schema"';
const OLD = 'old$';
/**
 * Otherwise the pages of a person who has signed out stay readable until somebody else's fill them.
 * Single writes cost the same, deleting a few thousand records takes twice the time: some 80 ms more.
 */
const ERASE_DELETED = 'PRAGMA secure_delete = ON';

interface StoredSchema {
  readonly version: number;
  readonly description: string;
}

/** `settings` are the connection's own statements; a damaged file may show itself already there. */
export function openFile(config: DatabaseConfig, opened: SqlConnection, settings: string): Database {
  const connection = config.onDamage ? reportingDamage(opened, config.onDamage) : opened;
  const database = new ObjectDatabase({ config, connection });
  try {
    connection.exec(settings);
    connection.exec(ERASE_DELETED);
    const stored = readStoredSchema(connection);
    const description = describeSchemas(config.schema);
    if (stored && stored.version > config.schemaVersion) {
      throw new Error(`The file has schema version ${stored.version}, newer than ${config.schemaVersion}`);
    }
    if (stored?.version !== config.schemaVersion || stored.description !== description) {
      layOut(config, connection, database, stored);
    }
    compactIfAsked(config, connection);
    return database;
  } catch (cause) {
    database.close();
    throw recognisable(cause);
  }
}

function firstRow(connection: SqlConnection, sql: string, values: readonly SqlValue[] = []): readonly SqlValue[] {
  const statement = connection.prepare(sql);
  try {
    return statement.all(values)[0] ?? [];
  } finally {
    statement.finalize();
  }
}

/** What the file was made for; null for a new file. */
function readStoredSchema(connection: SqlConnection): StoredSchema | null {
  const [tables] = firstRow(connection, 'SELECT count(*) FROM sqlite_schema');
  if (tables === 0) return null;
  const [applicationId] = firstRow(connection, 'PRAGMA application_id');
  if (applicationId !== APPLICATION_ID) throw new Error(`${DATABASE_FILE_DAMAGED} of this app`);
  const [version, description] = firstRow(connection, `SELECT version, description FROM ${SCHEMA_TABLE}`);
  return { version: Number(version), description: String(description) };
}

/** "Malformed JSON" is the fault of a query, not of the file. */
const isDamagedPage = (cause: unknown): boolean => /malformed(?! json)|SQLITE_CORRUPT/i.test(String(cause));

/** SQLite names a damaged page differently from a damaged head; to callers both are one. */
const recognisable = (cause: unknown): unknown =>
  isDamagedPage(cause) ? new Error(`${DATABASE_FILE_DAMAGED}: ${cause}`, { cause }) : cause;

function reportingDamage(connection: SqlConnection, onDamage: () => void): SqlConnection {
  const watched =
    <Given, Result>(work: (given: Given) => Result) =>
    (given: Given): Result => {
      try {
        return work(given);
      } catch (cause) {
        if (isDamagedPage(cause)) onDamage();
        throw cause;
      }
    };
  return {
    ...connection,
    prepare: watched((sql: string) => {
      const statement = connection.prepare(sql);
      return {
        all: watched((values: readonly SqlValue[]) => statement.all(values)),
        run: watched((values: readonly SqlValue[]) => statement.run(values)),
        finalize: () => statement.finalize(),
      };
    }),
  };
}

/** Makes the tables, from the rows of the older ones when there are any; all of it or nothing. */
function layOut(
  config: DatabaseConfig,
  connection: SqlConnection,
  database: ObjectDatabase,
  stored: StoredSchema | null,
): void {
  database.begin();
  try {
    if (stored) migrate(config, connection, database, stored);
    else {
      connection.exec(`PRAGMA application_id = ${APPLICATION_ID}`);
      connection.exec(`CREATE TABLE ${SCHEMA_TABLE} (version INTEGER, description TEXT)`);
      connection.exec(creationOf(config.schema));
    }
    connection.exec(`DELETE FROM ${SCHEMA_TABLE}`);
    firstRow(connection, `INSERT INTO ${SCHEMA_TABLE} VALUES (?, ?)`, [
      config.schemaVersion,
      describeSchemas(config.schema),
    ]);
    database.commit();
    database.forgetChanges();
  } catch (cause) {
    database.undo();
    throw cause;
  }
}

const recordShapes = (schema: readonly ObjectSchema[]): Shape[] =>
  [...readSchemas(schema).values()].filter((shape) => !shape.isEmbedded);

const creationOf = forEachList((schema) => recordShapes(schema).flatMap(Table.creationOf).join(';'));

function migrate(
  { schema, path, onMigration }: DatabaseConfig,
  connection: SqlConnection,
  database: ObjectDatabase,
  stored: StoredSchema,
): void {
  const oldSchema: ObjectSchema[] = JSON.parse(stored.description);
  const oldShapes = recordShapes(oldSchema);
  for (const { name, properties } of oldShapes) {
    connection.exec(`ALTER TABLE ${quote(name)} RENAME TO ${quote(OLD + name)}`);
    for (const property of properties) connection.exec(`DROP INDEX IF EXISTS ${quote(`${name}.${property.name}`)}`);
  }
  connection.exec(creationOf(schema));
  for (const shape of recordShapes(schema)) {
    const old = oldShapes.find(({ name }) => name === shape.name);
    if (!old) continue;
    const names = shape.properties.map((property) => quote(property.name));
    const values = shape.properties.map((property) => {
      const before = old.byName.get(property.name);
      const isKept = before?.kind === property.kind && before.isList === property.isList;
      // What was allowed to be empty may have to hold something now.
      return isKept ? `coalesce(${quote(property.name)}, ${emptyValue(property)})` : emptyValue(property);
    });
    connection.exec(
      `INSERT INTO ${quote(shape.name)} ("$row", ${names}) SELECT "$row", ${values} FROM ${quote(OLD + shape.name)}`,
    );
  }
  if (onMigration) {
    const oldConfig = { path, schema: oldSchema, schemaVersion: stored.version };
    const oldDatabase = new ObjectDatabase({ config: oldConfig, connection, tablePrefix: OLD });
    try {
      onMigration(oldDatabase, database);
      database.settle();
    } finally {
      oldDatabase.release();
    }
  }
  for (const { name } of oldShapes) connection.exec(`DROP TABLE ${quote(OLD + name)}`);
}

/** What a property that older rows lack holds in them, as SQL. */
function emptyValue({ kind, isList, isOptional }: Property): string {
  if (isList) return `'[]'`;
  if (isOptional || kind === 'mixed') return 'NULL';
  return kind === 'string' ? `''` : '0';
}

function compactIfAsked({ shouldCompact }: DatabaseConfig, connection: SqlConnection): void {
  if (!shouldCompact) return;
  const [pageBytes] = firstRow(connection, 'PRAGMA page_size');
  const [pages] = firstRow(connection, 'PRAGMA page_count');
  const [freePages] = firstRow(connection, 'PRAGMA freelist_count');
  const bytesOf = (count: SqlValue | undefined) => Number(count) * Number(pageBytes);
  if (!shouldCompact(bytesOf(pages), bytesOf(pages) - bytesOf(freePages))) return;
  try {
    connection.exec('VACUUM');
  } catch (cause) {
    // It needs room for a second file. On a full phone the records stay as they are, and readable.
    if (isDamagedPage(cause)) throw cause;
  }
}
