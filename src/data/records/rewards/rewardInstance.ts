/** How far a stamp card has come. */
import { isAhead, isOver } from '@/core/time/period';
import { BaseInstance } from '../base/baseInstance';
import { type Reward, RewardModel, RewardState } from './reward';
import { type RewardLevel, type RewardTransaction, RewardTransactionType } from './rewardParts';
import { isRewardEarning, isRewardUnreadForBadge } from './rewardQuery';

const DAY_MS = 86_400_000;
/** Shown for a reward that never ends. */
const OPEN_END_DAYS = 30;

/** Stamps of which the person has not been told, the oldest first. */
export const unannouncedStamps = ({ transactions }: Pick<Reward, 'transactions'>): readonly RewardTransaction[] =>
  transactions.filter(({ id, type, notifiedAt }) => id && type === RewardTransactionType.ISSUE && !notifiedAt);

/** How many stamps the person has yet to hear of; those that were taken back again don't count. */
export const getUnnotifiedStamps = ({ transactions }: Pick<Reward, 'transactions'>): number =>
  transactions.reduceRight((total, { type, notifiedAt, quantity }) => {
    if (notifiedAt || !quantity) return total;
    if (type === RewardTransactionType.ISSUE) return total + quantity;
    return type === RewardTransactionType.DEDUCT && total > 0 ? total - quantity : total;
  }, 0);

export class RewardInstance extends BaseInstance<Reward> {
  static override readonly model = RewardModel;

  /** Follows the levels and the times; the stored state is not asked. */
  get state(): RewardState {
    const { levels, startTime, endTime } = this.instance;
    if (levels.length && levels.every(({ completedAt }) => completedAt)) return RewardState.COMPLETED;
    if (isOver(endTime)) return RewardState.EXPIRED;
    return isAhead(startTime) ? RewardState.PENDING : RewardState.ACTIVE;
  }
  /** The furthest level that shows progress: its picture stands for the reward. */
  get atLevel(): number {
    const begun = this.instance.levels.map(({ completedAt, stamps }) => Boolean(completedAt || stamps[0]?.stamped));
    return Math.max(0, begun.lastIndexOf(true));
  }
  get images(): string[] {
    return this.instance.levels.map(({ images, imageNdx }) => images[imageNdx ?? 0]?.url ?? '');
  }
  get image(): string {
    return this.images[this.atLevel] ?? '';
  }
  get brandName(): string {
    return this.instance.brand ?? this.instance.name ?? '';
  }
  get isActive(): boolean {
    return isRewardEarning(this.instance, Date.now());
  }
  get isCompleted(): boolean {
    return this.state === RewardState.COMPLETED;
  }
  get isExpired(): boolean {
    return this.state === RewardState.EXPIRED;
  }
  get isValid(): boolean {
    return this.isActive;
  }
  get isUnread(): boolean {
    return isRewardUnreadForBadge(this.instance);
  }
  get stats(): { valid: number; unread: number } {
    return { valid: this.isValid ? 1 : 0, unread: this.isUnread ? 1 : 0 };
  }
  /** The level being worked on; the last one when all are completed. */
  get currentLevelIndex(): number {
    const { levels } = this.instance;
    const open = levels.findIndex((level) => !this.isLevelCompleted(level));
    return open >= 0 ? open : Math.max(0, levels.length - 1);
  }
  get daysRemaining(): number {
    const { endTime } = this.instance;
    return endTime ? Math.max(0, Math.ceil((endTime.getTime() - Date.now()) / DAY_MS)) : OPEN_END_DAYS;
  }

  isLevelCompleted({ completedAt, stamps }: Pick<RewardLevel, 'completedAt' | 'stamps'>): boolean {
    return Boolean(completedAt) || (stamps.length > 0 && stamps.every(({ stamped }) => stamped));
  }
  getLevelStatus(index: number): 'locked' | 'completed' | 'current' {
    const { levels } = this.instance;
    const level = levels[index];
    if (!level) return 'locked';
    if (this.isLevelCompleted(level)) return 'completed';
    return levels.slice(0, index).every((before) => this.isLevelCompleted(before)) ? 'current' : 'locked';
  }
  getCollectedStamps(index: number): number {
    return this.instance.levels[index]?.stamps.filter(({ stamped }) => stamped).length ?? 0;
  }
  getRequiredStamps(index: number): number {
    return this.instance.levels[index]?.stamps.length ?? 0;
  }
}
