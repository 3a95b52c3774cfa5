/** The card programs of the brands. They come by synchronisation; the app reads them. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { DatabaseManager } from '@/data/database/manager';
import type { Card } from '@/data/records/cards/card';
import { type CardMaster, CardMasterModel, type CardMasterState } from '@/data/records/cards/cardMaster';
import {
  type FindOptions,
  ModelRepository,
  type OperationContext,
  type Values,
} from '@/data/repositoryBase/modelRepository';
import { SecureStorageService } from '@/data/secure/secureStorage';
import type { Database, Results, Stored } from '@/platform/database/types';
import {
  CARDMASTER_CONSTANTS,
  CardMasterError,
  findCardMasterFaults,
  findMerchantFaults,
  validateCardMasterData,
  validateState,
} from './cardMasterRules';
import type { CardRepositoryService } from './cardRepository';
import { moveCredentials } from './credentials';

const { DEFAULTS, ERRORS } = CARDMASTER_CONSTANTS;
const IMMUTABLE = ['id', 'createdAt', 'deletedAt'];
const DISCOVERABLE = 'discover.enabled == true && features.managed == true';

export interface CardMasterOptions extends Omit<FindOptions, 'includeSoftDeleted'> {
  merchantId?: string;
  state?: CardMasterState | null;
  visible?: boolean;
  priority?: number;
  /** Those that have one of these lists of stores. */
  placeListIds?: readonly string[];
  excludeCardMasterIds?: readonly string[];
  hasStoredValue?: boolean;
  isManaged?: boolean;
}

/** A card that the person has of a program which belongs together with another one. */
export interface RelatedCard {
  id: string;
  masterId: string;
  cardName: string;
}

type Compare = (one: CardMaster, other: CardMaster) => number;

const byPriority: Compare = (one, other) => (one.priority ?? 0) - (other.priority ?? 0);
const COMPARISONS: Readonly<Partial<Record<string, Compare>>> = {
  priority: byPriority,
  name: (one, other) => (one.name ?? '').localeCompare(other.name ?? ''),
  createdAt: (one, other) => Number(one.createdAt) - Number(other.createdAt),
  modifiedAt: (one, other) => Number(one.modifiedAt ?? one.createdAt) - Number(other.modifiedAt ?? other.createdAt),
};

const sharesOne = (some: readonly string[], others: readonly string[]): boolean =>
  some.some((id) => others.includes(id));

/** In place; the most important first. */
export const sortCardMastersByPriority = <Master extends CardMaster>(masters: Master[]): Master[] =>
  masters.sort((one, other) => byPriority(other, one));

export class CardMasterRepositoryService extends ModelRepository<CardMaster> {
  constructor(database: Database, eventEmitter: EventBus) {
    super(database, CardMasterModel, 'CardMasterRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.CARDMASTER_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.CARDMASTER_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.CARDMASTER_DELETED;
  }

  /** Of any brand; those that carry at least one of the category tags. */
  findByCategorySlugs(slugs: readonly string[]): Stored<CardMaster>[] {
    return slugs.length > 0 ? this.toArray(this.records(true).filtered('ANY tags.category IN $0', slugs)) : [];
  }

  /** The least important first. */
  findByMerchantId(merchantId: string): Promise<Stored<CardMaster>[]> {
    return this.safeExecute(() => {
      this.validateId(merchantId);
      return [...this.records(true).filtered('merchantId == $0', merchantId).sorted('priority')];
    }, 'findByMerchantId');
  }

  /** Those whose cards hold one of the named currencies. */
  findByWallets(
    masterIds: readonly string[],
    wallets: readonly string[],
    excludedIds: readonly string[] = [],
  ): Promise<Stored<CardMaster>[]> {
    return this.safeExecute(
      () => [
        ...this.records().filtered(
          'id IN $0 && storedValue.name IN $1 && NOT id IN $2',
          masterIds,
          wallets,
          excludedIds,
        ),
      ],
      'findByWallets',
    );
  }

  findByPlaceListIds(ids: readonly string[] = []): Promise<Stored<CardMaster>[]> {
    return this.safeExecute(() => {
      const masters = this.toArray(this.records(true).filtered('visible == true && placeListIds.@count > 0'));
      return sortCardMastersByPriority(masters.filter(({ placeListIds }) => sharesOne(placeListIds, ids)));
    }, 'findByPlaceListIds');
  }

  /** Programs that brands run with us and offer to everybody: all of them, or those of the ids in their order. */
  findDiscoverable(masterIds: readonly string[] = []): Promise<Stored<CardMaster>[]> {
    return this.safeExecute(() => {
      const masters = this.toArray(this.records(true).filtered(DISCOVERABLE));
      if (masterIds.length === 0) return sortCardMastersByPriority(masters);
      return masterIds.flatMap((wanted) => masters.find(({ id }) => id === wanted) ?? []);
    }, 'findDiscoverable');
  }

  findVisible(): Promise<Stored<CardMaster>[]> {
    return this.inWords('Failed to find visible CardMasters', ERRORS.NOT_FOUND, () =>
      this.records(true).filtered('visible == true && state == $0', DEFAULTS.STATE).sorted('priority', true),
    );
  }

  async findByState(state: CardMasterState): Promise<Stored<CardMaster>[]> {
    validateState(state);
    return this.inWords('Failed to find CardMasters by state', ERRORS.NOT_FOUND, () =>
      this.records().filtered('state == $0', state).sorted('priority', true),
    );
  }

  /** The least important first. */
  findByTenantCode(code: string): Promise<Stored<CardMaster>[]> {
    return this.safeExecute(() => {
      this.validateId(code);
      const masters = this.toArray(this.records(true).sorted('priority'));
      return masters.filter(({ tenant }) => tenant?.code === code);
    }, 'findByTenantCode');
  }

  /** Deleted ones are among them. */
  override async findWithOptions(options: CardMasterOptions = {}): Promise<Stored<CardMaster>[]> {
    const { placeListIds = [], excludeCardMasterIds = [], hasStoredValue, isManaged } = options;
    const { sortBy = 'priority', sortOrder = 'desc', offset = 0, limit = 50 } = options;
    const masters = await this.inWords('Failed to find CardMasters with options', ERRORS.QUERY_FAILED, () =>
      (['merchantId', 'state', 'visible', 'priority'] as const)
        .filter((field) => ![undefined, null, ''].some((nothing) => nothing === options[field]))
        .reduce((found, field) => found.filtered(`${field} == $0`, options[field]), this.records(true)),
    );
    const kept = masters.filter(
      ({ id, features, placeListIds: lists }) =>
        (placeListIds.length === 0 || sharesOne(lists, placeListIds)) &&
        !excludeCardMasterIds.includes(id) &&
        (hasStoredValue === undefined || features?.storedValue === hasStoredValue) &&
        (isManaged === undefined || features?.managed === isManaged),
    );
    const compare = COMPARISONS[sortBy];
    const turn = sortOrder === 'desc' ? -1 : 1;
    if (compare) kept.sort((one, other) => turn * compare(one, other));
    return kept.slice(offset, offset + limit);
  }

  /** The person's cards of these programs that can be used today. */
  async findEffectiveCardsForMasters(
    masterIds: readonly string[],
    cardRepository: Pick<CardRepositoryService, 'findEffectiveCards'>,
    personId: string,
  ): Promise<Stored<Card>[]> {
    return masterIds.length > 0 ? cardRepository.findEffectiveCards(masterIds, personId) : [];
  }

  async findRelatedCards(
    masterIds: readonly string[],
    cardRepository: Pick<CardRepositoryService, 'findEffectiveCards'>,
    personId: string,
  ): Promise<RelatedCard[]> {
    const cards = await this.findEffectiveCardsForMasters(masterIds, cardRepository, personId);
    const masters = await this.findByIds([...new Set(cards.map(({ masterId }) => masterId))]);
    const names = new Map(masters.map(({ id, name }) => [id, name]));
    return cards.flatMap(({ id, masterId }) =>
      names.has(masterId) ? { id, masterId, cardName: names.get(masterId) || 'Unknown Card' } : [],
    );
  }

  private async inWords(failure: string, code: string, find: () => Results<CardMaster>): Promise<Stored<CardMaster>[]> {
    try {
      return this.toArray(find());
    } catch (cause) {
      throw new CardMasterError(failure, code, cause);
    }
  }

  protected override async beforeCreate(data: Values, context: OperationContext): Promise<Values> {
    validateCardMasterData(data);
    const { state, visible, priority } = data;
    const id = String(data.id ?? this.generateId());
    const defaults = {
      id,
      state: state ?? DEFAULTS.STATE,
      visible: visible ?? DEFAULTS.VISIBLE,
      priority: priority ?? DEFAULTS.PRIORITY,
    };
    return super.beforeCreate({ ...(await this.withoutCredentials(id, data)), ...defaults }, context);
  }

  protected override validateForUpdate(_id: string, changes: Values) {
    const immutable = IMMUTABLE.filter((field) => field in changes).map((field) => ({
      message: `Cannot update immutable field: ${field}`,
    }));
    const errors = [...immutable, ...findMerchantFaults(changes), ...findCardMasterFaults(changes)];
    return { isValid: errors.length === 0, errors, warnings: [] };
  }

  protected override async beforeUpdate(id: string, changes: Values, context: OperationContext): Promise<Values> {
    if (changes.state !== undefined) context.oldState = (await this.findById(id))?.state;
    return super.beforeUpdate(id, await this.withoutCredentials(id, changes), context);
  }

  protected override afterUpdate({ id }: CardMaster, { state }: Values, { oldState }: OperationContext): void {
    if (!oldState || !state || oldState === state) return;
    this.emitEvent(Events.CARDMASTER_STATE_CHANGED, { id, oldState, newState: state });
  }

  private withoutCredentials(id: string, data: Values): Promise<Values> {
    return moveCredentials(data, (kind, value) => SecureStorageService.setMerchantCredential(id, kind, value));
  }
}

export const createCardMasterRepositoryService = (eventEmitter: EventBus): CardMasterRepositoryService =>
  new CardMasterRepositoryService(DatabaseManager.getInstance(), eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    cardMasterRepository: CardMasterRepositoryService;
  }
}
