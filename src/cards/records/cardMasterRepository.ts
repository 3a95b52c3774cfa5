/** The card programs of the brands. They come by synchronisation; the app reads them. */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { DatabaseManager } from '@/data/database/manager';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import { ModelRepository, type OperationContext, type Values } from '@/data/repository/modelRepository';
import { SecureStorageService } from '@/data/secure/secureStorage';
import type { Database, Stored } from '@/platform/database/types';
import { CARDMASTER_CONSTANTS, CardMasterError, findCardMasterFaults } from './cardMasterRules';
import { moveCredentials } from './credentials';

const { DEFAULTS, ERRORS } = CARDMASTER_CONSTANTS;
const IMMUTABLE = ['id', 'createdAt', 'deletedAt'];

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

  protected override async beforeCreate(data: Values, context: OperationContext): Promise<Values> {
    const { name, state, visible, priority } = data;
    if (name === undefined || name === null) {
      throw new CardMasterError(`CardMaster name is required ${data.id}`, ERRORS.INVALID_DATA);
    }
    const [fault] = findCardMasterFaults(data);
    if (fault) throw new CardMasterError(fault.message, fault.code);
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
    const errors = [...immutable, ...findCardMasterFaults(changes)];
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
