/** Stamp cards: what bags bring on them, new ones on request, and the news of their stamps. */

import { AppError, Source } from '@/core/errors/appError';
import { messageOr } from '@/core/errors/caught';
import { REWARD } from '@/core/errors/codes';
import { type EventBus, EventSource } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { logger } from '@/core/log/logger';
import type { PartyServices } from '@/core/services';
import { isDue } from '@/core/time/period';
import { getField, getText, objectsIn, type PlainObject } from '@/core/util/objects';
import { SharedRuns } from '@/core/util/sharedRuns';
import { type Reward, RewardState } from '@/data/records/rewards/reward';
import { getUnnotifiedStamps, RewardInstance, unannouncedStamps } from '@/data/records/rewards/rewardInstance';
import { isRewardEarning, isRewardOpen, isRewardShown } from '@/data/records/rewards/rewardQuery';
import type { Stored } from '@/platform/database/types';
import { DEFERRED_OPERATIONS } from '@/remote/deferred/operations';
import type { RemoteService } from '@/remote/service';
import { deferOperation } from '@/settings/deferredOperations';
import { engagementOf, presentStamps, type RewardEngagement, type StampsPresentation } from './engagement/engagement';
import type { RewardRepositoryService } from './rewardRepository';
import { calculateSpendPerStamp, parseQualifiers } from './rules/stampRules';
import {
  calculateQualifiedReward,
  calculateToQualifyReward,
  earningOf,
  filterSpend,
  progressOf,
  qualificationOf,
  type RewardProgress,
  type RewardQualification,
  type StampEarning,
} from './upsell/earning';
import { estimateOfferSavings } from './upsell/offersInReach';
import { projectUpsell, type UpsellProjection } from './upsell/projection';

interface NotifyOptions {
  /** False reports at once and hands a failure to the caller, which is the queue. */
  deferOnFailure?: boolean;
}

interface RewardStats {
  /** The stamps again: what badges show. */
  badgeCount: number;
  unnotifiedStamps: number;
  activeRewards: number;
  completedRewards: number;
  expiredRewards: number;
}

const EMITTER = 'RewardService';
const DAY_MS = 86_400_000;
const MOST_AT_ONCE = 10;

const invalid = (message: string): AppError =>
  new AppError({ code: REWARD.REWARD_INVALID_DATA, message, source: Source.VALIDATION });

const log = logger(EMITTER);

interface RedemptionCheck {
  readonly valid: boolean;
  readonly errors: readonly string[];
  readonly warnings: readonly string[];
  readonly metadata?: PlainObject;
}

async function calculating<Answer>(code: string, work: () => Promise<Answer>): Promise<Answer> {
  try {
    return await work();
  } catch (cause) {
    throw cause instanceof AppError ? cause : new AppError({ code, message: messageOr(cause), cause });
  }
}

export class RewardService {
  private readonly session = new AbortController();
  private readonly underway = new SharedRuns<Stored<Reward>[]>();
  private release: () => void = () => undefined;

  constructor(
    private readonly rewardRepository: RewardRepositoryService,
    private readonly cardRepository: Pick<PartyServices['cardRepository'], 'findById' | 'findOneActiveById'>,
    private readonly cardMasterRepository: Pick<PartyServices['cardMasterRepository'], 'findById'>,
    private readonly eventEmitter: EventBus,
    private readonly remoteService: Pick<RemoteService, 'call'>,
    /** Whether all of a bag can be sent to the person. */
    private readonly canShip: (bag: unknown) => boolean,
  ) {}

  /** What begins today has begun before anybody looks, also without a network. */
  async initialize(): Promise<void> {
    this.release = this.eventEmitter.on(Events.APP_FOREGROUNDED, () => this.activateDue());
    await this.activateDue();
  }

  /** With the end of the session nothing that still waits for an answer goes on. */
  dispose(): void {
    this.session.abort();
    this.release();
  }

  async projectUpsellOpportunity(cardId: string, bag: unknown): Promise<UpsellProjection> {
    const rewards = await this.rewardRepository.findByCardId(cardId);
    const now = new Date();
    const active = rewards.find((reward) => isRewardEarning(reward, now));
    return projectUpsell(bag, active, this.canShip(bag));
  }

  /** Which of a card's stamp cards a bag brings something on; those that give stamps for money are named at least. */
  qualifyRewardsForBag(cardId: string, bag: unknown): Promise<RewardQualification[]> {
    return calculating(REWARD.REWARD_QUALIFICATION_FAILED, async () => {
      const rewards = await this.rewardRepository.findByCardId(cardId);
      const entries = rewards.flatMap((reward) => qualificationOf(reward, () => this.earn(reward, bag)) ?? []);
      const qualifiedCount = entries.filter(({ qualified }) => qualified).length;
      const news = { cardId, qualifiedCount, totalRewards: entries.length, timestamp: new Date().toISOString() };
      if (qualifiedCount > 0) this.eventEmitter.emit<string>(Events.REWARD_QUALIFIED, news, EMITTER);
      return entries;
    });
  }

  calculateStampEarning(reward: Reward, bag: unknown): Promise<StampEarning> {
    return calculating(REWARD.REWARD_CALCULATION_FAILED, async () => this.earn(reward, bag));
  }

  getRewardProgress(cardId: string): Promise<RewardProgress[]> {
    return calculating(REWARD.REWARD_CALCULATION_FAILED, async () => {
      const rewards = await this.rewardRepository.findByCardId(cardId);
      return rewards.filter(({ levels }) => levels.length > 0).map(progressOf);
    });
  }

  /** By the rules of the bag alone. */
  readonly calculateToQualifyReward = async (bag: unknown) => calculateToQualifyReward(bag);
  readonly calculateQualifiedReward = async (bag: unknown) => calculateQualifiedReward(bag);

  readonly estimateOfferSavings = estimateOfferSavings;
  readonly parseQualifiers = parseQualifiers;
  readonly calculateSpendPerStamp = calculateSpendPerStamp;

  /** What cards show as open: another card's, one that is over and one that was taken back are none. */
  async validateRewardRedemption(cardId: string, rewardId: string, bag: unknown): Promise<RedemptionCheck> {
    const refuse = (error: string): RedemptionCheck => ({ valid: false, errors: [error], warnings: [] });
    try {
      const reward = (await this.rewardRepository.findByCardId(cardId)).find(({ id }) => id === rewardId);
      if (!reward || !isRewardOpen(reward, new Date())) return refuse('Reward not found');
      const metadata = { rewardId, cardId, bagTotal: getField(bag, 'totalPrice', 'number') };
      return { valid: true, errors: [], warnings: [], metadata };
    } catch (cause) {
      return refuse(`Validation failed: ${messageOr(cause)}`);
    }
  }

  getRewardState(reward: Stored<Reward>): RewardState {
    const { state } = new RewardInstance(reward);
    return state === RewardState.ACTIVE && reward.state === RewardState.CANCELLED ? RewardState.CANCELLED : state;
  }

  /** Asks the brand for stamp cards of a kind, and answers those that the person has then. */
  async requestReward(
    cardMasterId: string,
    cardId: string,
    rewardMasterId: string,
    quantity = 1,
  ): Promise<Stored<Reward>[]> {
    if (!cardMasterId || !cardId || !rewardMasterId) {
      throw invalid('Missing required parameters: cardMasterId, cardId, or rewardMasterId');
    }
    if (!(quantity >= 1 && quantity <= MOST_AT_ONCE)) throw invalid('Quantity must be between 1 and 10');
    const request = { id: cardMasterId, cardId, rewardId: rewardMasterId, quantity };
    return this.underway.run(JSON.stringify(request), async () => {
      const reply = await this.remoteService.call('Reward', 'request', request, { signal: this.session.signal });
      const named = (getField(reply, 'rewardIds', 'list') ?? []).filter((id) => typeof id === 'string');
      const brought = objectsIn(getField(reply, 'sync', 'list')).flatMap((row) => getText(row, 'id') ?? []);
      const found = await Promise.all(
        [...new Set([...named, ...brought])].map((id) => this.rewardRepository.findById(id)),
      );
      const rewards = found.filter((reward) => reward !== null);
      const rewardIds = rewards.map(({ id }) => id);
      const news = { cardMasterId, cardId, rewardMasterId, quantity, rewardIds, source: EventSource.USER };
      this.eventEmitter.emit(Events.ACTION_REWARD_REQUEST_COMPLETED, news, EMITTER);
      return rewards;
    });
  }

  /** The person looks at the card: none of its stamps is news any more. */
  async markAsViewed(id: string): Promise<void> {
    await this.rewardRepository.markAsViewed(id);
    const reward = await this.rewardRepository.findById(id);
    const seen = reward ? unannouncedStamps(reward).flatMap((stamps) => stamps.id ?? []) : [];
    for (const stamps of seen) await this.notifyStamps(id, stamps, true);
  }

  /**
   * The person has been told of new stamps; `view` when they went on to look at them. The server learns of it
   * from the queue, which outlives a lost network and the app.
   */
  async notifyStamps(
    rewardId: string,
    transactionId: string,
    view = false,
    at = new Date(),
    { deferOnFailure = true }: NotifyOptions = {},
  ): Promise<void> {
    if (!rewardId || !transactionId) throw invalid('Missing required parameters: rewardId or transactionId');
    const time = at.toISOString();
    if (!deferOnFailure) {
      const report = { id: rewardId, transactionId, view, at: time };
      await this.remoteService.call('Reward', 'notifiedStamps', report, { signal: this.session.signal });
      return;
    }
    await this.rewardRepository.markTransactionNotified(rewardId, transactionId, at);
    const options = { priority: 'high', maxRetries: 5, expiresIn: DAY_MS } as const;
    deferOperation(DEFERRED_OPERATIONS.REWARD_NOTIFY_STAMPS, { rewardId, transactionId, view, at: time }, options);
  }

  /** Removes for good what has served its time, and lets begin what has come into it. */
  async cleanupRewards(): Promise<void> {
    const now = new Date();
    const past = (await this.rewardRepository.find({ includeSoftDeleted: true }))
      .filter(({ purgeTime }) => isDue(purgeTime, now))
      .map(({ id }) => id);
    const failures: unknown[] = [];
    for (const id of past) {
      await this.rewardRepository.delete(id, { hard: true }).catch((cause: unknown) => failures.push(cause));
    }
    await this.activateDue();
    if (failures.length > 0) throw failures[0];
  }

  /** Whether the person finds the stamp card, and something is still to be had with it. */
  async shouldIncludeInStats(reward: Stored<Reward>): Promise<boolean> {
    const { cardId, endTime, levels } = reward;
    const now = new Date();
    const isSpent = levels.every(({ fullyRedeemedAt }) => fullyRedeemedAt);
    if (!cardId || isSpent || isDue(endTime, now) || !isRewardShown(reward, now)) return false;
    const isThere = this.rewardRepository.isOnItsCard(reward);
    return isThere && (await this.cardRepository.findOneActiveById(cardId)) !== null;
  }

  async getStats(cardId?: string): Promise<RewardStats> {
    const { rewardRepository } = this;
    const rewards = await (cardId ? rewardRepository.findByCardId(cardId) : rewardRepository.findShown());
    const stats = { unnotifiedStamps: 0, activeRewards: 0, completedRewards: 0, expiredRewards: 0 };
    for (const reward of rewards) {
      if (!(await this.shouldIncludeInStats(reward))) continue;
      const { isActive, isCompleted, isExpired } = new RewardInstance(reward);
      stats.unnotifiedStamps += getUnnotifiedStamps(reward);
      if (isActive) stats.activeRewards += 1;
      if (isCompleted) stats.completedRewards += 1;
      if (isExpired) stats.expiredRewards += 1;
    }
    return { ...stats, badgeCount: stats.unnotifiedStamps };
  }

  /** The stamps of which the person has to be told next, of one card or, for "*", of any that was not tried. */
  async nextEngage(cardId = '*', attempted: readonly string[] = []): Promise<RewardEngagement | undefined> {
    const { rewardRepository, cardRepository } = this;
    const rewards = cardId === '*' ? await rewardRepository.findShown() : await rewardRepository.findByCardId(cardId);
    const now = new Date();
    const news = rewards
      // The stamp that fills a card is the one to tell of.
      .filter((reward) => isRewardOpen(reward, now))
      .flatMap((reward) => (reward.cardId ? (engagementOf(reward, reward.cardId) ?? []) : []));
    for (const engagement of news) {
      if (attempted.includes(engagement.engageId)) continue;
      if (await cardRepository.findOneActiveById(engagement.engageId)) return engagement;
    }
    return undefined;
  }

  /** What the pop-up shows of them. */
  async prepareEngage({ data }: RewardEngagement): Promise<RewardEngagement['data'] & StampsPresentation> {
    const [rewardId = ''] = data.ids;
    const reward = await this.rewardRepository.findById(rewardId);
    const card = reward?.cardId ? await this.cardRepository.findById(reward.cardId) : null;
    const master = card ? await this.cardMasterRepository.findById(card.masterId) : null;
    return { ...data, options: { ...data.options }, ...presentStamps(reward, master) };
  }

  private earn(reward: Reward, bag: unknown): StampEarning {
    try {
      const spend = filterSpend(reward, bag);
      if (!spend) return earningOf(reward, bag);
      const originalSpend = getField(bag, 'totalPrice', 'number') ?? 0;
      const news = { rewardId: reward.id, originalSpend, ...spend };
      this.eventEmitter.emit<string>(Events.REWARD_SPEND_FILTERED, news, EMITTER);
      return earningOf(reward, bag, spend.filteredSpend);
    } catch (cause) {
      log.warn('A filter can’t be read: all of the bag counts', { rewardId: reward.id }, cause);
      return earningOf(reward, bag);
    }
  }

  private async activateDue(): Promise<void> {
    const now = new Date();
    const pending = await this.rewardRepository.findWhere('state == $0', RewardState.PENDING);
    const due = pending.filter(
      ({ startTime, activeTime, purgeTime }) =>
        !isDue(purgeTime, now) && (isDue(startTime, now) || isDue(activeTime, now)),
    );
    if (due.length === 0) return;
    const begun = await this.rewardRepository.updateMany(
      due.map(({ id }) => ({ id, changes: { state: RewardState.ACTIVE } })),
    );
    for (const { id, cardId } of begun) {
      this.eventEmitter.emit(Events.REWARD_UPDATED, { id, changes: { cardId, state: RewardState.ACTIVE } }, EMITTER);
    }
  }
}

export const createRewardService = (...given: ConstructorParameters<typeof RewardService>): RewardService =>
  new RewardService(...given);

declare module '@/core/events/bus' {
  interface EventPayloads {
    [Events.REWARD_VIEW]: { id: string; cardId?: string | null; level: number };
    [Events.ACTION_REWARD_REQUEST_COMPLETED]: {
      cardMasterId: string;
      cardId: string;
      rewardMasterId: string;
      quantity: number;
      rewardIds: readonly string[];
    };
  }
}

declare module '@/core/services' {
  interface PartyServices {
    rewardService: RewardService;
  }
}
