/** The person's stamp cards. They only ever come down; what is written here stays on the phone. */
import { AppError, Source } from '@/core/errors/appError';
import { REWARD, Service } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { PlainObject } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { toPlainObject } from '@/data/records/base/stringified';
import { type Reward, RewardModel, RewardState } from '@/data/records/rewards/reward';
import { type RewardLevel, RewardTransactionType } from '@/data/records/rewards/rewardParts';
import { ModelRepository, type OperationContext, type Values } from '@/data/repository/modelRepository';
import type { Stored } from '@/platform/database/types';
import { withinReach } from '@/widgets/onCards';
import { levelNumber } from './rules/levels';
import { findUpdateError, validateRewardData } from './rules/rewardValidation';
import { shownRewards } from './rules/shownRewards';

interface CollectedStamp {
  /** There was a free place. */
  readonly success: boolean;
  readonly levelCompleted?: boolean;
  readonly completedLevelData?: RewardLevel;
}

export class RewardRepositoryService extends ModelRepository<Reward> {
  constructor(eventEmitter: EventBus) {
    super(DatabaseManager.getInstance(), RewardModel, 'RewardRepositoryService', eventEmitter);
  }

  protected getCreateEventType(): string {
    return Events.REWARD_CREATED;
  }
  protected getUpdateEventType(): string {
    return Events.REWARD_UPDATED;
  }
  protected getDeleteEventType(): string {
    return Events.REWARD_DELETED;
  }

  protected override beforeCreate(data: Values, context: OperationContext) {
    this.validateRewardData(data);
    const { state = RewardState.PENDING, visible = true } = data;
    return super.beforeCreate({ ...data, state, visible }, context);
  }

  protected override afterCreate({ id, cardId, name, brand }: Stored<Reward>, { source }: OperationContext): void {
    if (source === 'sync') this.eventEmitter.emit(Events.REWARD_RECEIVED, { id, cardId, name, brand });
  }

  protected override afterUpdate(reward: Stored<Reward>): void {
    this.checkRewardStatus(reward);
  }

  /** Throws the first thing that is wrong with a new stamp card. */
  validateRewardData(data: unknown): void {
    validateRewardData(data);
  }

  override validateForUpdate(_id: string, changes: Values) {
    const error = findUpdateError(changes);
    return { isValid: !error, errors: error ? [error] : [], warnings: [] };
  }

  /** Tells when a card is full or over and its stored state doesn't say so yet. */
  checkRewardStatus({ id: rewardId, personId, levels, state, endTime }: Reward): void {
    const now = new Date();
    const isFull = levels.length > 0 && levels.every(({ completedAt }) => completedAt);
    if (isFull && state !== RewardState.COMPLETED) {
      this.emitEvent(Events.REWARD_COMPLETED, { rewardId, personId, completedAt: now });
    }
    if (endTime && endTime <= now && state !== RewardState.EXPIRED) {
      this.emitEvent(Events.REWARD_EXPIRED, { rewardId, personId, expiredAt: now });
    }
  }

  findByCardId(cardId: string): Promise<Stored<Reward>[]> {
    return this.safeExecute(() => {
      if (!cardId?.trim()) {
        const message = 'Invalid card ID provided';
        throw new AppError({ code: REWARD.REWARD_INVALID_DATA, message, source: Source.VALIDATION });
      }
      return this.toArray(shownRewards(this.records(), new Date(), cardId));
    }, 'findByCardId');
  }

  /** Of all cards. */
  findShown(): Promise<Stored<Reward>[]> {
    return this.safeExecute(() => this.toArray(shownRewards(this.records(), new Date())), 'findShown');
  }

  isOnItsCard(reward: Stored<Reward>): boolean {
    return withinReach(this.realm, 'Reward', [reward]).length > 0;
  }

  /** Its latest stamp is seen, too, also when the phone's clock has not come to it yet. */
  async markAsViewed(id: string): Promise<void> {
    const now = Date.now();
    await this.renew(id, ({ when, transactions }) => {
      const viewed = new Date(Math.max(now, ...transactions.map(({ createdAt }) => Number(createdAt))));
      return { when: { ...toPlainObject(when), viewed }, modifiedAt: new Date(now) };
    });
  }

  /** Stamps the next free place. That stands on this phone until the server's own count comes down and takes over. */
  collectStamp(id: string): Promise<CollectedStamp> {
    return this.safeExecute(() => {
      this.validateId(id);
      const processedAt = new Date();
      const stamped = this.realm.write(() => {
        const [reward] = this.records().filtered('id == $0', id);
        if (!reward) {
          throw new AppError({ code: Service.REWARD.REWARD_NOT_FOUND_DIGITAL, message: 'Reward not found' });
        }
        const levels = reward.levels.map(toPlainObject);
        const index = levels.findIndex(({ stamps }) => stamps.some((stamp) => !stamp.stamped));
        const filled = levels[index];
        if (!filled) return undefined;
        const place = filled.stamps.findIndex((stamp) => !stamp.stamped);
        const stamps = filled.stamps.map((stamp, at) =>
          at === place ? { ...stamp, stamped: true, issuedAt: processedAt } : stamp,
        );
        const levelCompleted = !filled.completedAt && stamps.every((stamp) => stamp.stamped);
        const level = levelNumber(filled, index);
        const type = RewardTransactionType.ISSUE;
        RewardModel.mark(reward, {
          levels: levels.map((one) =>
            one === filled ? { ...one, stamps, ...(levelCompleted && { completedAt: processedAt }) } : one,
          ),
          transactions: [
            ...reward.transactions.map(toPlainObject),
            { id: this.generateId(), type, quantity: 1, level, createdAt: processedAt },
          ],
          modifiedAt: processedAt,
        });
        const completedLevelData = levelCompleted ? reward.levels[index] : undefined;
        return { levelCompleted, completedLevelData, level, personId: reward.personId };
      });
      if (!stamped) return { success: false };
      const { level, personId, ...result } = stamped;
      this.emitEvent(Events.REWARD_STAMP_PROCESSED, { rewardId: id, personId, stamps: 1, processedAt, level });
      return { success: true, ...result };
    }, 'collectStamp');
  }

  /** The person has been told of these stamps. */
  async markTransactionNotified(id: string, transactionId: string, notifiedAt: Date): Promise<void> {
    await this.renew(id, ({ transactions }) => ({
      transactions: transactions.map((transaction) => ({
        ...toPlainObject(transaction),
        ...(transaction.id === transactionId && { notifiedAt }),
      })),
      modifiedAt: new Date(),
    }));
  }

  /** Nothing happens to one that has gone meanwhile. */
  private renew(id: string, changesOf: (reward: Stored<Reward>) => Values): Promise<void> {
    return this.safeExecute(() => {
      const { cardId } = this.realm.write(() => {
        const [reward] = this.records().filtered('id == $0', id);
        return reward ? RewardModel.mark(reward, changesOf(reward)) : { cardId: undefined };
      });
      if (cardId !== undefined) this.emitEvent(Events.REWARD_UPDATED, { id, changes: { cardId } });
    }, 'renew');
  }
}

export const createRewardRepositoryService = (eventEmitter: EventBus): RewardRepositoryService =>
  new RewardRepositoryService(eventEmitter);

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.REWARD_UPDATED]: { id: string; changes: PlainObject };
  }
}

declare module '@/core/services' {
  interface PartyServices {
    rewardRepository: RewardRepositoryService;
  }
}
