/** The person's stamp cards. They only ever come down; what is written here stays on the phone. */

import { AppError, Source } from '@/core/errors/appError';
import { REWARD, Service } from '@/core/errors/codes';
import type { EventBus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { isOver } from '@/core/time/period';
import type { PlainObject } from '@/core/util/objects';
import { DatabaseManager } from '@/data/database/manager';
import { toPlainObject } from '@/data/records/base/stringified';
import { type Reward, RewardModel, RewardState } from '@/data/records/rewards/reward';
import { getUnnotifiedStamps } from '@/data/records/rewards/rewardInstance';
import { type RewardLevel, RewardTransactionType } from '@/data/records/rewards/rewardParts';
import { isRewardEarning, RewardQuery } from '@/data/records/rewards/rewardQuery';
import { ModelRepository, type OperationContext, type Values } from '@/data/repositoryBase/modelRepository';
import type { Stored } from '@/platform/database/types';
import { withinReach } from '@/widgets/onCards';
import { levelNumber } from './rules/levels';
import { isCompleted, type RewardSearch, searchRewards } from './rules/rewardSearch';
import { findUpdateError, validateRewardData } from './rules/rewardValidation';
import { shownRewards } from './rules/shownRewards';
import {
  calculateRewardProgress,
  extractRewardQualifiers,
  getLevelState,
  isLevelCompleted,
  issueStamps,
  levelsAfter,
  type StampTransaction,
  withStamps,
} from './rules/stamping';

interface CollectedStamp {
  /** The card collects stamps, and there was a free place. */
  readonly success: boolean;
  readonly levelCompleted?: boolean;
  readonly completedLevelData?: RewardLevel;
}

function requireId(owner: string, id: string): void {
  if (id?.trim()) return;
  const message = `Invalid ${owner} ID provided`;
  throw new AppError({ code: REWARD.REWARD_INVALID_DATA, message, source: Source.VALIDATION });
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
    if (isOver(endTime, now) && state !== RewardState.EXPIRED) {
      this.emitEvent(Events.REWARD_EXPIRED, { rewardId, personId, expiredAt: now });
    }
  }

  findByCardId(cardId: string): Promise<Stored<Reward>[]> {
    return this.safeExecute(() => {
      requireId('card', cardId);
      return this.toArray(shownRewards(this.records(), new Date(), cardId));
    }, 'findByCardId');
  }

  /** All that the card has had, also what was cancelled or taken back. Screens count what `findByCardId` finds. */
  countByCardId(cardId: string): Promise<number> {
    return this.safeExecute(() => {
      requireId('card', cardId);
      const now = new Date();
      return this.records().filtered('cardId == $0 && (purgeTime == null || purgeTime > $1)', cardId, now).length;
    }, 'countByCardId');
  }

  findByPersonId(personId: string): Promise<Stored<Reward>[]> {
    return this.findOf('person', personId);
  }

  findByMasterId(masterId: string): Promise<Stored<Reward>[]> {
    return this.findOf('master', masterId);
  }

  findByMerchantId(merchantId: string): Promise<Stored<Reward>[]> {
    return this.findOf('merchant', merchantId);
  }

  async findCompleted(personId: string): Promise<Stored<Reward>[]> {
    return (await this.findByPersonId(personId)).filter(isCompleted);
  }

  findActive(): Promise<Stored<Reward>[]> {
    return this.safeExecute(() => this.newestFirst(RewardQuery.earning, new Date()), 'findActive');
  }

  findExpired(): Promise<Stored<Reward>[]> {
    return this.safeExecute(() => this.newestFirst('endTime < $0', new Date()), 'findExpired');
  }

  override findWithOptions(search: RewardSearch = {}): Promise<Stored<Reward>[]> {
    return this.safeExecute(() => searchRewards(this.records(), search), 'findWithOptions');
  }

  private findOf(owner: 'person' | 'master' | 'merchant', id: string): Promise<Stored<Reward>[]> {
    return this.safeExecute(() => {
      requireId(owner, id);
      return this.newestFirst(`${owner}Id == $0`, id);
    }, `findBy ${owner}`);
  }

  private newestFirst(condition: string, ...values: unknown[]): Stored<Reward>[] {
    return this.toArray(
      this.records()
        .filtered(condition, ...values)
        .sorted('createdAt', true),
    );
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

  /**
   * Stamps the next free place while the card collects. That stands on this phone until the server's own count comes
   * down and takes over: no screen asks for it, since stamps come from the brand's till.
   */
  collectStamp(id: string): Promise<CollectedStamp> {
    return this.safeExecute(() => {
      this.validateId(id);
      const processedAt = new Date();
      const stamped = this.realm.write(() => {
        const reward = this.require(id);
        if (!isRewardEarning(reward, processedAt)) return undefined;
        const index = reward.levels.findIndex(({ stamps }) => stamps.some((stamp) => !stamp.stamped));
        const filled = reward.levels[index];
        if (!filled) return undefined;
        const levels = withStamps(reward, index, (stamps) => issueStamps(stamps, 1, processedAt), processedAt);
        const levelCompleted = !filled.completedAt && Boolean(levels[index]?.completedAt);
        const level = levelNumber(filled, index);
        const type = RewardTransactionType.ISSUE;
        RewardModel.mark(reward, {
          levels,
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

  /** Like a collected stamp, what it does stands until the server's own count comes down. */
  processStampTransaction(id: string, stampTransaction: StampTransaction): Promise<void> {
    return this.safeExecute(() => {
      this.validateId(id);
      const { personId } = this.realm.write(() => {
        const reward = this.require(id);
        this.applyStampTransaction(reward, stampTransaction);
        return reward;
      });
      this.emitEvent(Events.REWARD_STAMP_PROCESSED, { rewardId: id, personId, stampTransaction });
    }, 'processStampTransaction');
  }

  /** Within the caller's own write. */
  applyStampTransaction(reward: Stored<Reward>, stampTransaction: StampTransaction): void {
    const now = new Date();
    RewardModel.mark(reward, { levels: levelsAfter(reward, stampTransaction, now), modifiedAt: now });
  }

  readonly isLevelCompleted = isLevelCompleted;
  readonly getLevelState = getLevelState;
  readonly extractRewardQualifiers = extractRewardQualifiers;

  calculateRewardProgress(id: string) {
    return this.safeExecute(() => {
      this.validateId(id);
      return calculateRewardProgress(this.require(id));
    }, 'calculateRewardProgress');
  }

  /** What nobody tells of a purchase speaks against no stamp. */
  async validateStampQualification(
    id: string,
    { transactionAmount, visitCount }: { readonly transactionAmount?: number; readonly visitCount?: number },
  ): Promise<boolean> {
    const reward = await this.findById(id);
    if (!reward) return false;
    const { minAmount, minVisits } = extractRewardQualifiers(reward);
    return (transactionAmount ?? minAmount) >= minAmount && (visitCount ?? minVisits) >= minVisits;
  }

  /** At once for a stamp card in hand. */
  getUnnotifiedStamps(reward: Reward): number;
  getUnnotifiedStamps(id: string): Promise<number>;
  getUnnotifiedStamps(rewardOrId: Reward | string): number | Promise<number> {
    if (typeof rewardOrId !== 'string') return getUnnotifiedStamps(rewardOrId);
    return this.safeExecute(() => getUnnotifiedStamps(this.require(rewardOrId)), 'getUnnotifiedStamps');
  }

  private require(id: string): Stored<Reward> {
    const [reward] = this.records().filtered('id == $0', id);
    if (reward) return reward;
    throw new AppError({ code: Service.REWARD.REWARD_NOT_FOUND_DIGITAL, message: 'Reward not found' });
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
