/**
 * The one way by which features read and write a record type. A repository is built over the type's
 * model, and all that it stores goes through that: what the model refuses is never stored.
 *
 * A write runs through fixed steps: prepare, validate, write, follow up, announce. A subclass
 * overrides the steps it needs. Only the step that writes runs inside the transaction; it must
 * not wait. The others may, so records can change in between: the write looks its record up again.
 *
 * Repositories work as soon as they are built and as long as their database is open, whatever
 * their lifecycle says.
 */
import { type EventBus, EventSource, type Published } from '@/core/events/bus';
import { generateId } from '@/core/util/ids';
import { isObject, mergeObject, without } from '@/core/util/objects';
import type { BaseModel } from '@/data/records/base/baseModel';
import { DELETED_MARKER } from '@/data/records/base/rows';
import type { RecordSchema } from '@/data/records/base/schema';
import type { Database, Results, Stored } from '@/platform/database/types';
import { BaseService, type ServiceHealth } from './baseService';
import { isRepositoryError, RepositoryErrorFactory } from './errors';
import { operationHistory } from './operationHistory';

/** What the repository itself reads of a record; each type declares the bookkeeping that it needs. */
export interface RepositoryRecord {
  id: string;
  deletedAt?: Date | null;
  /** Names of the fields that were changed here and wait for upload. */
  _delta?: string[];
}

/** The model that stores records of the type. */
export type ModelOf<T> = typeof BaseModel & { readonly schema: RecordSchema<T> };

export type Values = Record<string, unknown>;
/** One object an operation, handed to each of its steps, which may add to it. */
export type OperationContext = Record<string, unknown>;

export interface FindOptions {
  includeSoftDeleted?: boolean;
  sortBy?: string;
  sortOrder?: string;
  offset?: number;
  limit?: number;
}
interface WriteOptions {
  context?: OperationContext;
}
interface UpdateOptions extends WriteOptions {
  /** Objects among the changes take the place of the stored ones. Else they add to them. */
  replaces?: boolean;
}
export interface DeleteOptions extends WriteOptions {
  /** Removes the record instead of marking it deleted. */
  hard?: boolean;
}
export interface ValidationResult {
  isValid: boolean;
  errors: ReadonlyArray<{ message: string }>;
  warnings: readonly unknown[];
}

type WriteOperation = 'create' | 'update' | 'delete';

const reasons = ({ errors }: ValidationResult): string => errors.map(({ message }) => message).join(', ');

const hasTextCode = (value: unknown): boolean =>
  value instanceof Error && 'code' in value && typeof value.code === 'string';

export abstract class ModelRepository<T extends RepositoryRecord> extends BaseService {
  private operationCount = 0;
  private queryCount = 0;
  private lastOperationTime: Date | null = null;

  constructor(
    protected readonly realm: Database,
    protected readonly model: ModelOf<T>,
    serviceName: string,
    protected readonly eventEmitter: EventBus,
    dependencies: readonly string[] = [],
  ) {
    super(serviceName, dependencies);
    const isKnown = realm.schema.some(({ name }) => name === model.className);
    if (!isKnown) throw new Error(`Schema '${model.className}' not found in the database`);
  }

  protected get schemaName(): string {
    return this.model.className;
  }

  protected abstract getCreateEventType(): string;
  protected abstract getUpdateEventType(): string;
  protected abstract getDeleteEventType(): string;

  protected onInitialize(): Promise<void> | void {}
  protected onDispose(): Promise<void> | void {}

  // Reads

  findById(
    id: string,
    { includeSoftDeleted }: Pick<FindOptions, 'includeSoftDeleted'> = {},
  ): Promise<Stored<T> | null> {
    return this.query(
      'findById',
      () => {
        this.validateId(id);
        const record = this.stored(id);
        return record && (includeSoftDeleted === true || !this.isSoftDeleted(record)) ? record : null;
      },
      { id: String(id) },
    );
  }

  find(options: FindOptions = {}): Promise<Stored<T>[]> {
    return this.query('find', () => this.page(this.records(options.includeSoftDeleted), options));
  }

  findByIds(ids: readonly string[]): Promise<Stored<T>[]> {
    return this.query('findByIds', () => (ids.length ? [...this.records().filtered('id IN $0', ids)] : []));
  }

  exists(id: string): Promise<boolean> {
    return this.query('exists', () => {
      const record = this.stored(id);
      return record !== null && !this.isSoftDeleted(record);
    });
  }

  count({ includeSoftDeleted }: Pick<FindOptions, 'includeSoftDeleted'> = {}): Promise<number> {
    return this.query('count', () => this.records(includeSoftDeleted).length);
  }

  /** Does not hide deleted records; feature repositories replace it by filters of their own. */
  findWithOptions(options: Omit<FindOptions, 'includeSoftDeleted'> = {}): Promise<Stored<T>[]> {
    return this.query('findWithOptions', () => this.page(this.records(true), options));
  }

  findWhere(condition: string, ...args: unknown[]): Promise<Stored<T>[]> {
    return this.query('findWhere', () => [...this.records().filtered(condition, ...args)]);
  }

  findFirst(condition: string, ...args: unknown[]): Promise<Stored<T> | null> {
    return this.query('findFirst', () => this.records().filtered(condition, ...args)[0] ?? null);
  }

  /** Deleted records included: their deletion waits for upload, too. */
  findPendingSync(): Promise<Stored<T>[]> {
    return this.query('findPendingSync', () => [
      ...this.records(true).filtered('_delta.@count > 0').sorted('modifiedAt', true),
    ]);
  }

  // Writes

  create(data: Partial<T> | Values, { context = {} }: WriteOptions = {}): Promise<Stored<T>> {
    return this.operation('create', async () => {
      const prepared = await this.beforeCreate({ ...data }, context);
      const validation = await this.validateForCreate(prepared);
      if (!validation.isValid) throw new Error(`Validation failed: ${reasons(validation)}`);
      const record = this.realm.write(() => this.performCreate(prepared));
      if (!record) throw new Error('Failed to create entity');
      await this.afterCreate(record, context);
      const eventContext = this.buildEventContext(record, 'create', context);
      this.announce(this.getCreateEventType(), eventContext, { id: record.id, data: record });
      return record;
    });
  }

  update(id: string, changes: Partial<T> | Values, options: UpdateOptions = {}): Promise<Stored<T>> {
    const context: OperationContext = { ...options.context, ...(options.replaces && { replaces: true }) };
    return this.operation('update', async () => {
      await this.requireStored(id);
      const given: Values = { ...changes };
      const validation = await this.validateForUpdate(id, given);
      if (!validation.isValid) throw new Error(`Validation failed: ${reasons(validation)}`);
      const prepared = await this.beforeUpdate(id, given, context);
      const record = this.realm.write(() => {
        const current = this.stored(id);
        if (!current) throw RepositoryErrorFactory.entityNotFound(this.schemaName, id);
        return this.performUpdate(current, prepared, context);
      });
      if (!record) throw new Error('Failed to update entity');
      await this.afterUpdate(record, prepared, context);
      const eventContext = this.buildEventContext(record, 'update', context, prepared);
      this.announce(this.getUpdateEventType(), eventContext, { id, changes: this.filterSystemFields(prepared) });
      return record;
    });
  }

  delete(id: string, { hard = false, context = {} }: DeleteOptions = {}): Promise<void> {
    return this.operation('delete', async () => {
      const record = await this.requireStored(id);
      // A record that is gone after the write must not be read any more: what the event says of it is noted now.
      const lastKnown = this.buildEventContext(record, 'delete', context);
      await this.beforeDelete(record, context);
      const kept = this.realm.write(() => {
        const current = this.stored(id);
        if (current) this.performDelete(current, hard, context);
        else this.logger.info(`Entity ${id} already gone, skipping delete`);
        return this.stored(id);
      });
      await this.afterDelete(record, context);
      const eventContext = kept ? this.buildEventContext(kept, 'delete', context) : lastKnown;
      this.announce(this.getDeleteEventType(), eventContext, { id, ...(kept && { data: kept }) });
    });
  }

  /** Without steps, change tracking or events: for what is never uploaded. */
  createMany(items: ReadonlyArray<Partial<T> | Values>): Promise<Stored<T>[]> {
    return this.operation('createMany', async () => {
      const rows: Values[] = items.map((item) => ({ ...item, id: item.id ?? this.generateId() }));
      for (const row of rows) {
        const validation = await this.validateForCreate(row);
        if (!validation.isValid) throw new Error(`Validation failed for entity: ${reasons(validation)}`);
      }
      return this.realm.write(() =>
        rows.map((row) => {
          if (this.stored(String(row.id))) throw new Error(`Entity with id '${row.id}' exists already`);
          return this.model.create(this.realm, { _delta: [], ...row });
        }),
      );
    });
  }

  updateMany(updates: ReadonlyArray<{ id: string; changes: Partial<T> | Values }>): Promise<Stored<T>[]> {
    return this.operation('updateMany', () => {
      if (!updates.length) return [];
      return this.realm.write(() => {
        const ids = updates.map(({ id }) => id);
        const known = new Map([...this.records(true).filtered('id IN $0', ids)].map((record) => [record.id, record]));
        return updates.flatMap(({ id, changes }) => {
          const record = known.get(id);
          if (record) this.model.mark(record, { ...changes });
          return record ?? [];
        });
      });
    });
  }

  deleteMany(ids: readonly string[]): Promise<void> {
    return this.operation('deleteMany', () => {
      if (!ids.length) return;
      this.realm.write(() => {
        // Copied first: the live result shrinks with every record removed.
        for (const record of [...this.records(true).filtered('id IN $0', ids)]) {
          // Deleting a record deletes those that belong to it, which can be on the list, too.
          if (record.isValid()) this.performDelete(record, true, {});
        }
      });
    });
  }

  // Steps that a subclass may replace

  protected beforeCreate(data: Values, _context: OperationContext): Promise<Values> | Values {
    const now = new Date();
    return {
      ...data,
      id: data.id ?? this.generateId(),
      ...(this.declares('createdAt') && { createdAt: data.createdAt ?? now }),
      ...(this.declares('modifiedAt') && { modifiedAt: data.modifiedAt ?? now }),
    };
  }

  protected validateForCreate(_data: Values): Promise<ValidationResult> | ValidationResult {
    return { isValid: true, errors: [], warnings: [] };
  }

  /** Runs inside the write transaction. */
  protected performCreate(data: Values): Stored<T> {
    return this.model.create(this.realm, data);
  }

  protected afterCreate(_record: Stored<T>, _context: OperationContext): Promise<void> | void {}

  protected validateForUpdate(_id: string, _changes: Values): Promise<ValidationResult> | ValidationResult {
    return { isValid: true, errors: [], warnings: [] };
  }

  protected beforeUpdate(_id: string, changes: Values, _context: OperationContext): Promise<Values> | Values {
    const prepared = without(changes, 'id', '_delta', '_upload');
    const changed = Object.keys(prepared).length > 0;
    return changed && this.declares('modifiedAt') ? { ...prepared, modifiedAt: new Date() } : prepared;
  }

  /** Runs inside the write transaction. */
  protected performUpdate(record: Stored<T>, prepared: Values, { replaces }: OperationContext): Stored<T> {
    const changes = without(prepared, 'id', '_delta');
    if (!Object.keys(changes).length) return record;
    this.setupStringifyObjectsWrappers(record);
    for (const field of replaces ? [] : this.model.stringifyObjects) {
      const next = changes[field];
      const current: unknown = Reflect.get(record, field);
      // An empty object clears the field; any other adds to what is stored.
      if (isObject(next) && Object.keys(next).length && isObject(current)) changes[field] = mergeObject(current, next);
    }
    return this.model.update(this.realm, record, changes);
  }

  protected afterUpdate(_record: Stored<T>, _changes: Values, _context: OperationContext): Promise<void> | void {}

  protected beforeDelete(_record: Stored<T>, _context: OperationContext): Promise<void> | void {}

  /** Runs inside the write transaction. */
  protected performDelete(record: Stored<T>, hard: boolean, _context: OperationContext): void {
    if (!hard && this.hasSoftDelete()) this.setSoftDeleteTimestamps(record);
    else this.model.delete(this.realm, record);
  }

  /** The record may be gone: what this step needs of it, `beforeDelete` notes in the context. */
  protected afterDelete(_record: Stored<T>, _context: OperationContext): Promise<void> | void {}

  protected buildEventContext(
    _record: Stored<T>,
    _operation: WriteOperation,
    _context: OperationContext,
    _changes?: Values,
  ): Values {
    return {};
  }

  protected emitEvent<Event extends string>(
    name: Event,
    payload: Published<Event> & object,
    emitterName = this.constructor.name,
  ): void {
    try {
      this.eventEmitter.emit(name, { ...payload, source: EventSource.REALM }, emitterName);
    } catch (cause) {
      this.logger.warn(`Failed to emit ${name} event`, {}, cause);
    }
  }

  // For subclasses

  protected validateId(id: unknown): void {
    const missing = id === null || id === undefined;
    if (!missing && !(typeof id === 'string' && !id.trim())) return;
    const entry = missing
      ? { field: 'id', message: 'ID is required', code: 'REQUIRED', value: id }
      : { field: 'id', message: 'ID cannot be empty string', code: 'INVALID_FORMAT', value: id };
    throw RepositoryErrorFactory.validation(
      missing ? 'ID cannot be null or undefined' : 'ID cannot be empty',
      [entry],
      { operation: 'validateId', schemaName: this.schemaName },
    );
  }

  protected generateId(): string {
    return generateId();
  }

  protected isSoftDeleted(record: T): boolean {
    return this.hasSoftDelete() && Boolean(record.deletedAt);
  }

  protected hasSoftDelete(): boolean {
    return this.declares('deletedAt');
  }

  protected setSoftDeleteTimestamps(record: Stored<T>): void {
    const now = new Date();
    this.model.mark(record, { deletedAt: now, modifiedAt: now, _delta: [DELETED_MARKER] });
  }

  protected filterSystemFields(changes: Values): Values {
    return without(changes, 'lastSyncedAt', '_delta');
  }

  /** Keeps the records whose fields contain the given texts, ignoring case; null keeps those without a value. */
  protected applyFilters(results: Results<T>, options: { stringFilters?: Values }): Results<T> {
    return Object.entries(options.stringFilters ?? {}).reduce((kept, [field, value]) => {
      // The name becomes part of the query text, so it must be one of the schema's own.
      this.requireField(field);
      return value === null || value === undefined
        ? kept.filtered(`${field} == null`)
        : kept.filtered(`${field} CONTAINS[c] $0`, value);
    }, results);
  }

  protected toArray(results: Results<T>): Stored<T>[] {
    const records = [...results];
    this.setupStringifyObjectsWrappersForArray(records);
    return records;
  }

  protected isEntity(value: unknown): value is Stored<T> {
    return typeof value === 'object' && value !== null && 'id' in value && 'createdAt' in value;
  }

  protected setupStringifyObjectsWrappers(record: Stored<T>): void {
    this.model.setupStringifyObjectsWrappers(record);
  }

  protected setupStringifyObjectsWrappersForArray(records: readonly Stored<T>[]): void {
    for (const record of records) this.setupStringifyObjectsWrappers(record);
  }

  protected autoSetupWrappers(result: unknown): void {
    if (this.isEntity(result)) this.setupStringifyObjectsWrappers(result);
    else if (Array.isArray(result) && this.isEntity(result[0])) this.setupStringifyObjectsWrappersForArray(result);
  }

  /** Times the work, prepares the records that it answers and gives every failure a code. */
  protected override async safeExecute<R>(
    work: () => Promise<R> | R,
    operationName: string,
    extra: Values = {},
  ): Promise<R> {
    const { schemaName, name } = this;
    const metadata = this.metadataOf(operationName, extra);
    const timing = operationHistory.startOperation(operationName, schemaName, name, metadata);
    try {
      const result = await work();
      this.autoSetupWrappers(result);
      const present = result === null || result === undefined ? 0 : 1;
      const recordCount = Array.isArray(result) ? result.length : present;
      operationHistory.endOperation(timing, operationName, schemaName, name, true, { recordCount });
      return result;
    } catch (cause) {
      const errorType = isRepositoryError(cause) ? cause.code : 'unknown';
      operationHistory.endOperation(timing, operationName, schemaName, name, false, { errorType });
      throw this.coded(cause, operationName, metadata);
    }
  }

  protected override safeExecuteSync<R>(work: () => R, operationName: string, extra: Values = {}): R {
    try {
      return work();
    } catch (cause) {
      throw this.coded(cause, operationName, this.metadataOf(operationName, extra));
    }
  }

  override getHealth(): ServiceHealth {
    const health = super.getHealth();
    const { operationCount, queryCount, lastOperationTime: lastOperation } = this;
    return { ...health, details: { ...health.details, operationCount, queryCount, lastOperation } };
  }

  async getMetrics() {
    return {
      totalEntities: await this.count(),
      operationsPerformed: this.operationCount,
      queriesExecuted: this.queryCount,
      cacheOperations: 0,
      syncOperations: 0,
      validationErrors: 0,
      lastReset: new Date(),
    };
  }

  /** Every record, or only those that are not deleted. */
  protected records(includeSoftDeleted = false): Results<T> {
    const all = this.realm.objects<T>(this.schemaName);
    return includeSoftDeleted || !this.hasSoftDelete() ? all : all.filtered('deletedAt == null');
  }

  protected declares(field: string): boolean {
    return Object.hasOwn(this.model.schema.properties, field);
  }

  private query<R>(name: string, work: () => R, extra?: Values): Promise<R> {
    this.queryCount += 1;
    this.lastOperationTime = new Date();
    return this.safeExecute(work, name, extra);
  }

  private operation<R>(name: string, work: () => Promise<R> | R): Promise<R> {
    this.operationCount += 1;
    this.lastOperationTime = new Date();
    return this.safeExecute(work, name);
  }

  private stored(id: string): Stored<T> | null {
    const record = this.realm.objectForPrimaryKey<T>(this.schemaName, id);
    return record?.isValid() ? record : null;
  }

  private async requireStored(id: string): Promise<Stored<T>> {
    const record = await this.findById(id, { includeSoftDeleted: true });
    if (!record?.isValid()) throw new Error(`Entity with id '${id}' not found`);
    return record;
  }

  protected page(results: Results<T>, { sortBy, sortOrder, offset = 0, limit = 0 }: FindOptions): Stored<T>[] {
    if (sortBy) this.requireField(sortBy.split('.')[0]);
    const ordered = sortBy ? results.sorted(sortBy, sortOrder === 'desc') : results;
    const start = Math.max(0, offset);
    return ordered.slice(start, limit > 0 ? start + limit : undefined);
  }

  private requireField(field = ''): void {
    if (!this.declares(field)) throw new Error(`'${field}' is no field of ${this.schemaName}`);
  }

  private announce(event: string, eventContext: Values, fields: Values): void {
    if (event) this.emitEvent(event, { ...eventContext, ...fields, context: eventContext });
  }

  private metadataOf(operation: string, extra: Values): Values {
    return { operation, schemaName: this.schemaName, service: this.name, ...extra };
  }

  private coded(cause: unknown, operationName: string, metadata: Values): unknown {
    this.logger.warn(`Repository error in ${operationName}`, metadata, cause);
    return hasTextCode(cause) ? cause : RepositoryErrorFactory.fromUnknown(cause, operationName, metadata);
  }
}
