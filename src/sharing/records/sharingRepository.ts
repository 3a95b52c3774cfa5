/**
 * With whom the person shares what. The server writes these records: they come with the rows of the cards, offers and
 * rewards that are shared, also in the answer to a share, and none goes up from here.
 */
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { DatabaseManager } from '@/data/database/manager';
import { EntityType, type ShareMode, type Sharing, SharingModel, SharingQuery } from '@/data/records/person/sharing';
import { ModelRepository, type ValidationResult, type Values } from '@/data/repositoryBase/modelRepository';
import type { Database, Stored } from '@/platform/database/types';

/** How often a thing is passed on at most. */
const MOST_GENERATIONS = 5;

interface SharingOptions {
  readonly mode?: ShareMode;
  readonly generation?: number;
  /** The time of sharing unless given. */
  readonly sortBy?: keyof Sharing;
  /** The latest first unless "asc". */
  readonly sortOrder?: string;
  readonly offset?: number;
  readonly limit?: number;
}

interface SharingMetrics {
  readonly totalShares: number;
  readonly pendingShares: number;
  readonly acceptedShares: number;
  readonly declinedShares: number;
  readonly expiredShares: number;
}

interface Flaw {
  readonly field: string;
  readonly message: string;
  readonly code: string;
}

/** What has no value comes last, or first when the order is turned. */
function compare(one: unknown, other: unknown): number {
  const isMissing = (value: unknown) => value === null || value === undefined;
  if (isMissing(one) || isMissing(other)) return Number(isMissing(one)) - Number(isMissing(other));
  const [left, right] = [one, other].map((value) => (value instanceof Date ? value.getTime() : value)) as number[];
  return left === right ? 0 : (left ?? 0) < (right ?? 0) ? -1 : 1;
}

function select(
  sharings: readonly Stored<Sharing>[],
  { mode, generation, sortBy = 'createdAt', sortOrder, offset = 0, limit = 0 }: SharingOptions,
): Stored<Sharing>[] {
  const direction = sortOrder === 'asc' ? 1 : -1;
  return sharings
    .filter((sharing) => !mode || sharing.mode === mode)
    .filter((sharing) => generation === undefined || sharing.generation === generation)
    .sort((one, other) => direction * compare(one[sortBy], other[sortBy]))
    .slice(Math.max(0, offset), limit > 0 ? Math.max(0, offset) + limit : undefined);
}

export class SharingRepositoryService extends ModelRepository<Sharing> {
  constructor(database: Database, eventEmitter: EventBus) {
    super(database, SharingModel, 'SharingRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.SHARING_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.SHARING_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.SHARING_DELETED;
  }

  // All of these find deleted ones, too.

  findByPersonId(personId: string, options?: SharingOptions): Promise<Stored<Sharing>[]> {
    return this.findOf('findByPersonId', 'recipient.personId == $0', personId, options);
  }

  /** Of a card, an offer or a reward, and what others have made of it. */
  findByOriginId(id: string, options?: SharingOptions): Promise<Stored<Sharing>[]> {
    return this.findOf('findByOriginId', SharingQuery.ofEntity, id, options);
  }

  findBySharedId(id: string, options?: SharingOptions): Promise<Stored<Sharing>[]> {
    return this.findOf('findBySharedId', 'sharedId == $0', id, options);
  }

  findByMode(mode: ShareMode, options?: SharingOptions): Promise<Stored<Sharing>[]> {
    return this.list('findByMode', options, 'mode == $0', mode);
  }

  findByGeneration(generation: number, options?: SharingOptions): Promise<Stored<Sharing>[]> {
    return this.list('findByGeneration', options, 'generation == $0', generation);
  }

  findByRecipientMobile(mobile: string): Promise<Stored<Sharing>[]> {
    return this.list('findByRecipientMobile', {}, 'recipient.mobile == $0', mobile);
  }

  /** Neither declined nor taken back. */
  findActiveShares(): Promise<Stored<Sharing>[]> {
    return this.list('findActiveShares', {}, SharingQuery.standing);
  }

  findSharingsByEntityType(type: EntityType): Promise<Stored<Sharing>[]> {
    return this.list('findSharingsByEntityType', {}, 'sourceType == $0', type);
  }

  findCardSharings(cardId: string): Promise<Stored<Sharing>[]> {
    return this.findOf('findCardSharings', `sourceType == "${EntityType.CARD}" && sourceId == $0`, cardId);
  }

  findOfferSharings(offerId: string): Promise<Stored<Sharing>[]> {
    return this.findOf('findOfferSharings', `sourceType == "${EntityType.OFFER}" && sourceId == $0`, offerId);
  }

  /** Of all, or of those with one person. */
  getSharingMetrics(personId?: string): Promise<SharingMetrics> {
    return this.safeExecute(() => {
      const all = this.records(true);
      const chosen = personId ? all.filtered('recipient.personId == $0', personId) : all;
      const count = (condition: string): number => chosen.filtered(condition).length;
      return {
        totalShares: chosen.length,
        pendingShares: count('when.received == null'),
        acceptedShares: count('when.accepted != null'),
        declinedShares: count('when.declined != null'),
        expiredShares: count('when.cancelled != null'),
      };
    }, 'getMetrics');
  }

  protected override validateForCreate({ mode, recipient, generation }: Values): ValidationResult {
    const { personId, mobile } = (recipient ?? {}) as Partial<NonNullable<Sharing['recipient']>>;
    const flaws: readonly (Flaw | false)[] = [
      !mode && { field: 'mode', message: 'Share mode is required', code: 'MISSING_MODE' },
      !recipient && { field: 'recipient', message: 'Recipient is required', code: 'MISSING_RECIPIENT' },
      Number(generation ?? 0) > MOST_GENERATIONS && {
        field: 'generation',
        message: `Generation depth cannot exceed ${MOST_GENERATIONS}`,
        code: 'GENERATION_TOO_DEEP',
      },
      Boolean(recipient && !personId && !mobile) && {
        field: 'recipient',
        message: 'Recipient must have either personId or mobile number',
        code: 'INVALID_RECIPIENT',
      },
    ];
    const errors = flaws.filter((flaw): flaw is Flaw => flaw !== false);
    return { isValid: errors.length === 0, errors, warnings: [] };
  }

  private findOf(name: string, condition: string, id: string, options?: SharingOptions): Promise<Stored<Sharing>[]> {
    return this.safeExecute(() => {
      this.validateId(id);
      return select([...this.records(true).filtered(condition, id)], options ?? {});
    }, name);
  }

  private list(
    name: string,
    options: SharingOptions = {},
    condition: string,
    ...args: unknown[]
  ): Promise<Stored<Sharing>[]> {
    return this.safeExecute(() => select([...this.records(true).filtered(condition, ...args)], options), name);
  }
}

export const createSharingRepositoryService = (eventEmitter: EventBus): SharingRepositoryService =>
  new SharingRepositoryService(DatabaseManager.getInstance(), eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    sharingRepository: SharingRepositoryService;
  }
}
