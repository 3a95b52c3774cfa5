/** What happened in the app, kept until it is uploaded. The store is small: a full one forgets its oldest. */
import { messageOf } from '@/core/errors/caught';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getSyncConfig } from '@/core/settings/baseSettings';
import { isValidDate } from '@/core/time/dateValues';
import { DatabaseManager } from '@/data/database/manager';
import { type AppEvent, AppEventModel } from '@/data/records/device/appEvent';
import { FeatureError } from '@/data/repositoryBase/featureError';
import {
  ModelRepository,
  type OperationContext,
  type ValidationResult,
  type Values,
} from '@/data/repositoryBase/modelRepository';
import type { Database, Results, Stored } from '@/platform/database/types';

export const APPEVENT_CONSTANTS = {
  ERRORS: {
    NOT_FOUND: 'APPEVENT_NOT_FOUND',
    INVALID_DATA: 'INVALID_APPEVENT_DATA',
    CREATION_FAILED: 'APPEVENT_CREATION_FAILED',
    DELETE_FAILED: 'APPEVENT_DELETE_FAILED',
    QUERY_FAILED: 'APPEVENT_QUERY_FAILED',
    INVALID_OBJECT: 'INVALID_APPEVENT_OBJECT',
    INVALID_ACTION: 'INVALID_APPEVENT_ACTION',
    INVALID_DATE_RANGE: 'INVALID_DATE_RANGE',
  },
  DEFAULTS: {
    LIMIT: 100,
    OFFSET: 0,
    SORT_BY: 'occurredAt',
    SORT_ORDER: 'desc',
    RETENTION_DAYS: 90,
    MAX_STORAGE_LIMIT: 1000,
  },
  VALIDATION: { MIN_OBJECT_LENGTH: 1, MAX_OBJECT_LENGTH: 100, MIN_ACTION_LENGTH: 1, MAX_ACTION_LENGTH: 100 },
} as const;
const { DEFAULTS, ERRORS, VALIDATION } = APPEVENT_CONSTANTS;

export class AppEventError extends FeatureError {
  override readonly name = 'AppEventError';
}

interface AppEventOptions {
  object?: string;
  action?: string;
  startDate?: Date;
  endDate?: Date;
  hasLocation?: boolean;
  sortBy?: string;
  /** Descending unless "asc". */
  sortOrder?: string;
  offset?: number;
  limit?: number;
}

function checkText(value: unknown, label: 'Object' | 'Action', least: number, most: number, code: string): void {
  if (typeof value !== 'string' || !value.trim()) throw new AppEventError(`Invalid ${label.toLowerCase()}`, code);
  if (value.length >= least && value.length <= most) return;
  throw new AppEventError(`${label} must be between ${least} and ${most} characters`, code);
}

function failuresOf(field: string, code: string, check: () => void) {
  try {
    check();
    return [];
  } catch (cause) {
    return [{ field, message: messageOf(cause), code }];
  }
}

export class AppEventRepositoryService extends ModelRepository<AppEvent> {
  constructor(database: Database, eventEmitter: EventBus) {
    super(database, AppEventModel, 'AppEventRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.APPEVENT_CREATED;
  }
  /** Records are never changed. */
  protected getUpdateEventType(): string {
    return '';
  }
  protected getDeleteEventType(): string {
    return Events.APPEVENT_DELETED;
  }

  findByObject(object: string): Promise<Stored<AppEvent>[]> {
    return this.safeExecute(() => {
      this.validateObject(object);
      return this.newestFirst(this.records().filtered('object == $0', object));
    }, 'findByObject');
  }

  findByAction(action: string): Promise<Stored<AppEvent>[]> {
    return this.safeExecute(() => {
      this.validateAction(action);
      return this.newestFirst(this.records().filtered('action == $0', action));
    }, 'findByAction');
  }

  findByObjectAndAction(object: string, action: string): Promise<Stored<AppEvent>[]> {
    return this.safeExecute(() => {
      this.validateObject(object);
      this.validateAction(action);
      return this.newestFirst(this.records().filtered('object == $0 && action == $1', object, action));
    }, 'findByObjectAndAction');
  }

  /** Both ends included. */
  findByDateRange(start: Date, end: Date): Promise<Stored<AppEvent>[]> {
    return this.safeExecute(() => {
      this.validateDateRange(start, end);
      return this.newestFirst(this.records().filtered('occurredAt >= $0 && occurredAt <= $1', start, end));
    }, 'findByDateRange');
  }

  findRecent(limit: number = DEFAULTS.LIMIT): Promise<Stored<AppEvent>[]> {
    return this.safeExecute(() => this.records().sorted('occurredAt', true).slice(0, limit), 'findRecent');
  }

  /** Oldest first; without a limit above 0, all of them. */
  findAllForSync(limit = 0): Promise<Stored<AppEvent>[]> {
    return this.safeExecute(() => this.page(this.records(), { sortBy: 'occurredAt', limit }), 'findAllForSync');
  }

  override findWithOptions(options: AppEventOptions = {}): Promise<Stored<AppEvent>[]> {
    return this.safeExecute(() => {
      const { object, action, startDate, endDate, hasLocation, sortBy = DEFAULTS.SORT_BY, sortOrder } = options;
      const { offset = DEFAULTS.OFFSET, limit = DEFAULTS.LIMIT } = options;
      const conditions: ReadonlyArray<readonly [condition: string, value: unknown]> = [
        ['object == $0', object],
        ['action == $0', action],
        ['occurredAt >= $0', startDate],
        ['occurredAt <= $0', endDate],
      ];
      let found = this.records();
      for (const [condition, value] of conditions) if (value) found = found.filtered(condition, value);
      if (hasLocation !== undefined) found = found.filtered(`_location ${hasLocation ? '!=' : '=='} null`);
      const sorted = this.page(found, { sortBy, sortOrder: sortOrder === 'asc' ? 'asc' : 'desc' });
      return sorted.slice(offset, offset + limit);
    }, 'findWithOptions');
  }

  /** Answers how many it removed. */
  deleteOlderThan(date: Date): Promise<number> {
    return this.safeExecute(() => {
      if (!isValidDate(date)) throw new AppEventError('Invalid date provided', ERRORS.INVALID_DATA);
      return this.remove([...this.records().filtered('occurredAt < $0', date)]);
    }, 'deleteOlderThan');
  }

  validateObject(value: unknown): void {
    const { MIN_OBJECT_LENGTH, MAX_OBJECT_LENGTH } = VALIDATION;
    checkText(value, 'Object', MIN_OBJECT_LENGTH, MAX_OBJECT_LENGTH, ERRORS.INVALID_OBJECT);
  }

  validateAction(value: unknown): void {
    const { MIN_ACTION_LENGTH, MAX_ACTION_LENGTH } = VALIDATION;
    checkText(value, 'Action', MIN_ACTION_LENGTH, MAX_ACTION_LENGTH, ERRORS.INVALID_ACTION);
  }

  validateDateRange(start: unknown, end: unknown): void {
    const refuse = (message: string) => new AppEventError(message, ERRORS.INVALID_DATE_RANGE);
    if (!isValidDate(start)) throw refuse('Invalid start date');
    if (!isValidDate(end)) throw refuse('Invalid end date');
    if (start > end) throw refuse('Start date must be before end date');
  }

  protected override beforeCreate(data: Values, context: OperationContext): Promise<Values> | Values {
    const count = this.records().length;
    if (count >= DEFAULTS.MAX_STORAGE_LIMIT) {
      this.logger.warn('Storage limit reached, pruning oldest events', { count });
      this.remove(this.records().sorted('occurredAt').slice(0, getSyncConfig().batchLimit));
    }
    return super.beforeCreate({ ...data, occurredAt: data.occurredAt ?? new Date() }, context);
  }

  protected override validateForCreate({ object, action }: Values): ValidationResult {
    const errors = [
      ...failuresOf('object', ERRORS.INVALID_OBJECT, () => this.validateObject(object)),
      ...failuresOf('action', ERRORS.INVALID_ACTION, () => this.validateAction(action)),
    ];
    return { isValid: errors.length === 0, errors, warnings: [] };
  }

  private remove(records: ReadonlyArray<Stored<AppEvent>>): number {
    if (records.length) this.realm.write(() => this.realm.delete(records));
    return records.length;
  }

  private newestFirst(results: Results<AppEvent>): Stored<AppEvent>[] {
    return [...results.sorted('occurredAt', true)];
  }
}

export const createAppEventRepositoryService = (eventEmitter: EventBus): AppEventRepositoryService =>
  new AppEventRepositoryService(DatabaseManager.getInstance(), eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    appEventRepository: AppEventRepositoryService;
  }
}
