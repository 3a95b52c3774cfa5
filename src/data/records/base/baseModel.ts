/**
 * How records of a type are written: a model names its schema and adds what is special to it.
 *
 * Everything here runs inside the caller's write transaction. What the device changes is noted
 * in the record's `_delta` by plain field names, until synchronisation has uploaded it; rows
 * from the server come with an empty list of their own. Only some schemas keep such a list,
 * and the database ignores it for the others.
 */
import { ErrorCategory, ErrorHandler, ErrorSeverity } from '@/core/errors/errorHandler';
import { logger } from '@/core/log/logger';
import { generateId } from '@/core/util/ids';
import { isError } from '@/core/util/objects';
import type { Database, Stored } from '@/platform/database/types';
import { replacingLinks } from './links';
import {
  changedMembers,
  deltaAfterCreate,
  deltaAfterUpdate,
  type Row,
  withChangedMembers,
  withJsonTexts,
  withMembersOf,
  withoutMembers,
  withStoredTypes,
} from './rows';
import { partOf, type RecordOf, type RecordSchema } from './schema';
import { plainValue, serializeForSync, setupLazyStringifyObjectsWrappers } from './stringified';

const log = logger('BaseModel');

export interface ValidationIssue {
  field: string;
  message: string;
  severity?: 'error';
  suggestion?: string;
}
export interface ValidationResult {
  isValid: boolean;
  errors: ValidationIssue[];
  warnings: ValidationIssue[];
}

export const validationResult = (errors: ValidationIssue[], warnings: ValidationIssue[] = []): ValidationResult => ({
  isValid: !errors.length,
  errors,
  warnings,
});

type Model = typeof BaseModel;
type RecordFor<M extends Model> = RecordOf<M['schema']>;

/** Only some types keep a list of changes. */
interface Tracked {
  _delta?: readonly string[];
  /** The same list of messages, whose changes are sent by a call of their own and not by synchronisation. */
  _unsent?: readonly string[];
}

export abstract class BaseModel {
  static readonly schema: RecordSchema;
  /** Fields that hold related records, which are deleted with the record. */
  static readonly relations: readonly string[] = [];

  static get className(): string {
    return this.schema.name;
  }
  /** Whether the person writes the field, and the server only stores it. */
  static isWritten(_field: string): boolean {
    return false;
  }

  /** Fields whose members, or the things in their lists, are changed and sent each by itself. */
  static readonly fieldsOfMembers: readonly string[] = [];

  /** The field's value with what is changed by itself as its members, where that lies deeper. */
  protected static membersIn(_record: object, value: unknown): unknown {
    return value;
  }

  /** Fields that are stored as JSON text. */
  static get stringifyObjects(): readonly string[] {
    return this.schema.stringified;
  }

  static generateId(): string {
    return generateId();
  }

  /** A normalised copy of a row: the id as text, dates as dates. Objects stay objects. */
  static preProcess(data: Row): Row {
    const row = withStoredTypes(this.schema, data);
    if (row.id !== undefined && row.id !== null) row.id = String(row.id);
    return row;
  }

  /** A row of the server, with what it means by the fields that it leaves out. */
  static fromServer(row: Row): Row {
    return row;
  }

  /** Such a row for a record that is known here already, with what only this phone knows of it. */
  static overKnown(row: Row, known: object): Row {
    const { _delta = [], _unsent = _delta } = known as Tracked;
    const merged = this.fieldsOfMembers.flatMap((field) => {
      const names = row[field] === undefined ? [] : changedMembers(_unsent, field);
      return names.length > 0 ? [[field, withMembersOf(row[field], plainValue(known, field), names)]] : [];
    });
    return merged.length > 0 ? { ...row, ...Object.fromEntries(merged) } : row;
  }

  /** Whether the server's reply to a call settles a change, by its name: else what people have written stays. */
  static isSettledBy(_row: Row, _change: string): boolean {
    return false;
  }

  static validate(_data: Row): ValidationResult {
    return validationResult([]);
  }

  /** A row from the server, or any other data, in the form in which the database takes it. */
  static toStored(data: Row): Row {
    return withJsonTexts(this.schema, this.preProcess(data));
  }

  /** Makes a record, or replaces the given fields of the one with the given id. */
  static create<M extends Model>(this: M, database: Database, data: Row): Stored<RecordFor<M>> {
    return this.createEntity(database, data);
  }

  static createEntity<M extends Model>(this: M, database: Database, data: Row): Stored<RecordFor<M>> {
    const row = this.preProcess(data);
    const now = new Date();
    row.modifiedAt ??= now;
    if (!row.id) delete row.id;
    const known = row.id === undefined ? null : database.objectForPrimaryKey<Tracked>(this.className, String(row.id));
    // A partial row must not make a known record look new.
    if (!row.createdAt && known) delete row.createdAt;
    else row.createdAt ??= now;

    const alone = this.validate(row);
    const { isValid, errors } =
      alone.isValid || !known ? alone : this.validate({ ...serializeForSync(known, this.stringifyObjects), ...row });
    if (!isValid) throw new Error(`${this.className} validation failed: ${describe(errors)}`);

    row._delta ??= known ? deltaAfterCreate(this.schema, row, known._delta) : this.deltaOfNew(row);
    try {
      const record = replacingLinks(database, this.schema, known, row, () =>
        database.create<RecordFor<M>>(this.className, withJsonTexts(this.schema, row), row.id ? 'all' : 'never'),
      );
      this.setupStringifyObjectsWrappers(record);
      return record;
    } catch (cause) {
      this.reportFailedCreate(cause, row);
      throw cause;
    }
  }

  /** What a record that is made here has to upload. */
  protected static deltaOfNew(row: Row): string[] {
    return deltaAfterCreate(this.schema, row);
  }

  /** Applies changes to a stored record. A given object or list replaces the stored one whole. */
  static update<T>(_database: Database, record: Stored<T>, changes: Row): Stored<T> {
    const row = this.preProcess(changes);
    row.modifiedAt ??= new Date();
    const { _delta = [] } = record as Tracked;
    const members = this.fieldsOfMembers.filter((field) => row[field] !== undefined);
    const listed = members.reduce<readonly string[]>(
      (delta, field) => {
        const [before, after] = [plainValue(record, field) ?? {}, row[field]];
        return withChangedMembers(delta, field, this.membersIn(record, before), this.membersIn(record, after));
      },
      // Their JSON text replaces them whole.
      this.fieldsOfMembers.filter((field) => row[`_${field}`] !== undefined).reduce(withoutMembers, _delta),
    );
    const others = Object.fromEntries(Object.entries(row).filter(([name]) => !members.includes(name)));
    return this.lay(record, row, deltaAfterUpdate(this.schema, others, listed));
  }

  /** Sets fields that nobody else has to learn of: the record's list of changes stays as it is, unless it is given. */
  static mark<T>(record: Stored<T>, values: Row): Stored<T> {
    return this.lay(record, this.preProcess(values));
  }

  private static lay<T>(record: Stored<T>, row: Row, _delta = row._delta): Stored<T> {
    const { isValid, errors, warnings } = this.validate(row);
    if (!isValid) throw new Error(`${this.className} update validation failed: ${describe(errors)}`);
    for (const { field, message } of warnings) log.warn(`${this.className}.${field}: ${message}`);

    const { properties, primaryKey } = this.schema;
    for (const [name, value] of Object.entries({ ...withJsonTexts(this.schema, row), _delta })) {
      if (value !== undefined && name in properties && name !== primaryKey) Reflect.set(record, name, value);
    }
    return record;
  }

  /** Removes a record for good, with the records it holds. */
  static delete(database: Database, record: object): void {
    for (const field of this.relations) {
      // Embedded objects go with their owner.
      if (partOf(this.schema.properties[field])?.embedded) continue;
      const held: unknown = Reflect.get(record, field);
      for (const related of Array.isArray(held) ? held : [held]) {
        if (isStored(related) && related.isValid()) database.delete(related);
      }
    }
    database.delete(record);
  }

  /** Lets a record show its JSON fields as objects. */
  static setupStringifyObjectsWrappers(record: object, fields: readonly string[] = this.stringifyObjects): void {
    setupLazyStringifyObjectsWrappers(record, fields);
  }

  private static reportFailedCreate(cause: unknown, row: Row): void {
    // The report itself is stored as an application event.
    if (this.className === 'AppEvent') return;
    const error = isError(cause) ? cause : new Error(String(cause));
    void ErrorHandler.handleError(error, ErrorCategory.DATABASE, ErrorSeverity.CRITICAL, {
      metadata: { className: this.className, hasProvidedId: Boolean(row.id), dataKeys: Object.keys(row) },
    });
  }
}

const describe = (errors: readonly ValidationIssue[]): string =>
  errors.map(({ field, message }) => `${field}: ${message}`).join(', ');

const isStored = (value: unknown): value is Stored<object> =>
  typeof value === 'object' && value !== null && 'isValid' in value;
