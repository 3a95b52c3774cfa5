/**
 * What widgets keep on a card: bags, orders, applet data, badges. One record for each widget key
 * and card, which `save` looks after; the database doesn't enforce it.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isObject, mergeObject } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { sanitizeBadgeForCreate, type WidgetData, WidgetDataModel } from '@/data/records/cards/widgetData';
import { FeatureError } from '@/data/repositoryBase/featureError';
import {
  type DeleteOptions,
  type FindOptions,
  ModelRepository,
  type OperationContext,
  type Values,
} from '@/data/repositoryBase/modelRepository';
import type { Database, Results, Stored } from '@/platform/database/types';

/** Keys of the records that commerce keeps. */
export const WidgetDataType = { BAG: 'bag', ORDER: 'order', SHOP: 'shop', PAYMENT: 'payment' } as const;
export type WidgetDataType = (typeof WidgetDataType)[keyof typeof WidgetDataType];

/** Under this one lie the reminders that have been set for a card. */
export const WIDGET_REMINDER_KEY = 'localreminder';

export const WIDGET_DATA_CONSTANTS = {
  ERRORS: {
    NOT_FOUND: 'WIDGET_DATA_NOT_FOUND',
    CREATION_FAILED: 'WIDGET_DATA_CREATION_FAILED',
    UPDATE_FAILED: 'WIDGET_DATA_UPDATE_FAILED',
    DELETE_FAILED: 'WIDGET_DATA_DELETE_FAILED',
    SAVE_FAILED: 'WIDGET_DATA_SAVE_FAILED',
    QUERY_FAILED: 'WIDGET_DATA_QUERY_FAILED',
    INVALID_INPUT: 'WIDGET_DATA_INVALID_INPUT',
    DUPLICATE_KEY: 'WIDGET_DATA_DUPLICATE_KEY',
  },
} as const;
const { ERRORS } = WIDGET_DATA_CONSTANTS;

export class WidgetDataError extends FeatureError {
  override readonly name = 'WidgetDataError';
}

interface WidgetDataOptions extends Omit<FindOptions, 'includeSoftDeleted'> {
  cardId?: string;
  key?: string;
  personId?: string;
  visible?: boolean;
}

function requireText(value: unknown, message: string): void {
  if (typeof value !== 'string' || !value.trim()) throw new WidgetDataError(message, ERRORS.INVALID_INPUT);
}

export class WidgetDataRepositoryService extends ModelRepository<WidgetData> {
  /** Saves and deletions go one after the other: each must find what the one before it left. */
  private lastWrite: Promise<unknown> = Promise.resolve();

  constructor(database: Database, eventEmitter: EventBus) {
    super(database, WidgetDataModel, 'WidgetDataRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.WIDGET_DATA_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.WIDGET_DATA_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.WIDGET_DATA_DELETED;
  }

  protected override buildEventContext({ key, cardId }: WidgetData): Values {
    return { widgetKey: key, cardId };
  }

  findByKeyAndCardId(key: string, cardId: string): Promise<Stored<WidgetData> | null> {
    return this.safeExecute(() => {
      this.validateKey(key);
      this.validateId(cardId);
      return this.records().filtered('key == $0 && cardId == $1', key, cardId)[0] ?? null;
    }, 'findByKeyAndCardId');
  }

  findByCardId(cardId: string): Promise<Stored<WidgetData>[]> {
    return this.safeExecute(() => {
      this.validateId(cardId);
      return this.newestFirst(this.records().filtered('cardId == $0', cardId));
    }, 'findByCardId');
  }

  findByKey(key: string): Promise<Stored<WidgetData>[]> {
    return this.safeExecute(() => {
      this.validateKey(key);
      return this.newestFirst(this.records().filtered('key == $0', key));
    }, 'findByKey');
  }

  /** Newest first unless asked otherwise. Without a limit, the offset doesn't count. */
  override findWithOptions(options: WidgetDataOptions = {}): Promise<Stored<WidgetData>[]> {
    return this.safeExecute(() => {
      const { visible, sortBy = 'createdAt', sortOrder, limit, offset } = options;
      let results = this.records();
      for (const field of ['cardId', 'key', 'personId'] as const) {
        if (options[field]) results = results.filtered(`${field} == $0`, options[field]);
      }
      if (visible !== undefined) results = results.filtered('visible == $0', visible);
      return this.page(results, {
        sortBy,
        sortOrder: sortOrder === 'asc' ? 'asc' : 'desc',
        ...(limit && { limit, offset }),
      });
    }, 'findWithOptions');
  }

  /** Updates the record of the data's key and card, or creates one. */
  async save(data: Partial<WidgetData> | Values): Promise<Stored<WidgetData>> {
    const { key, cardId } = data as Partial<WidgetData>;
    try {
      return await this.inTurn(async () => {
        const existing = key && cardId ? await this.findByKeyAndCardId(key, cardId) : null;
        return existing ? this.update(existing.id, data) : this.create(data);
      });
    } catch (cause) {
      throw new WidgetDataError('Failed to save widget data', ERRORS.SAVE_FAILED, cause);
    }
  }

  /**
   * Adds fields to the document of a key and card. A field that is given replaces the one before it
   * whole, unless the record says that its objects merge.
   */
  async addFields({ data, ...given }: Pick<WidgetData, 'key' | 'cardId' | 'personId'> & Values): Promise<void> {
    const fields = isObject(data) ? data : {};
    try {
      await this.inTurn(async () => {
        const existing = await this.findByKeyAndCardId(given.key, given.cardId);
        if (!existing) return this.create({ ...given, data: fields });
        const stored = isObject(existing.data) ? existing.data : {};
        const document = existing.merge === 'deep' ? mergeObject(stored, fields) : { ...stored, ...fields };
        return this.update(existing.id, { ...given, data: document }, { replaces: true });
      });
    } catch (cause) {
      throw new WidgetDataError('Failed to save widget data', ERRORS.SAVE_FAILED, cause);
    }
  }

  override async delete(id: string, options?: DeleteOptions): Promise<void> {
    try {
      await this.inTurn(() => super.delete(id, options));
    } catch (cause) {
      if (!(cause instanceof Error && cause.message.includes('not found'))) throw cause;
      throw new WidgetDataError(`Widget data with id '${id}' not found`, ERRORS.NOT_FOUND, cause);
    }
  }

  /** Deleted records left out, unlike `findPendingSync`. */
  async getWidgetDataNeedingSync(): Promise<Stored<WidgetData>[]> {
    try {
      return await this.safeExecute(
        () => [...this.records().filtered('_delta.@count > 0').sorted('modifiedAt', true)],
        'getWidgetDataNeedingSync',
      );
    } catch (cause) {
      throw new WidgetDataError('Failed to get widget data needing sync', ERRORS.QUERY_FAILED, cause);
    }
  }

  validateKey(key: unknown): void {
    requireText(key, 'Invalid key provided');
  }

  override validateId(id: unknown): void {
    requireText(id, 'Invalid ID provided');
  }

  protected override beforeCreate(data: Values, context: OperationContext): Promise<Values> | Values {
    const { badge, ...rest } = data;
    const counts = sanitizeBadgeForCreate(badge);
    return super.beforeCreate({ ...rest, ...(counts && { badge: counts }), _model: 'WidgetData' }, context);
  }

  private inTurn<R>(write: () => Promise<R>): Promise<R> {
    const turn = this.lastWrite.then(write);
    this.lastWrite = turn.catch(() => undefined);
    return turn;
  }

  private newestFirst(results: Results<WidgetData>): Stored<WidgetData>[] {
    return [...results.sorted('createdAt', true)];
  }
}

export function createWidgetDataRepositoryService(eventEmitter: EventBus): WidgetDataRepositoryService {
  return new WidgetDataRepositoryService(DatabaseManager.getInstance(), eventEmitter);
}

declare module '@/core/services' {
  interface PartyServices {
    widgetDataRepository: WidgetDataRepositoryService;
  }
}
