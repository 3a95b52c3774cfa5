/** Leads to the card's stamp cards: to the one there is, or to the list of them. */
import { countUnreadRewards } from '@/data/records/badgeCounts';
import type { Reward } from '@/data/records/rewards/reward';
import { RewardInstance } from '@/data/records/rewards/rewardInstance';
import type { Database, Results } from '@/platform/database/types';
import { badgeOf, RecordsWidget } from '@/widgets/recordsWidget';
import type { WidgetBadge } from '@/widgets/types';
import { levelIndexOf } from './rules/levels';
import { shownRewards } from './rules/shownRewards';
import { calculateRewardProgress } from './rules/stamping';

/** Of all stamps there are to collect. */
const progressOf = (rewards: Results<Reward>): string =>
  `${Math.round(calculateRewardProgress({ levels: rewards.flatMap(({ levels }) => [...levels]) }).overallProgress)}%`;

/** Where the last stamp went. */
function latestLevelOf(reward: Reward): number {
  const [latest] = [...reward.transactions].sort(
    (one, other) => Number(other.createdAt ?? 0) - Number(one.createdAt ?? 0),
  );
  return Math.max(0, latest ? levelIndexOf(reward, latest) : 0);
}

export class RewardsWidget extends RecordsWidget<Reward> {
  protected readonly words = 'widgets.reward';
  protected override readonly recordsName = 'rewards';

  protected find(database: Database, now: Date): Results<Reward> {
    return shownRewards(database.objects<Reward>('Reward'), now, this.cardId);
  }

  protected count(rewards: Results<Reward>, now: number): WidgetBadge | null {
    const all = rewards.map((reward) => new RewardInstance(reward));
    const [active, completed] = [all.filter(({ isActive }) => isActive), all.filter(({ isCompleted }) => isCompleted)];
    return badgeOf(countUnreadRewards(rewards, now), active.length, completed.length);
  }

  protected override describe(rewards: Results<Reward>) {
    return { progress: progressOf(rewards) };
  }

  protected open(rewardId?: string): void {
    const { cardId, key: widgetKey, label: title } = this;
    const rewards = this.records ?? [];
    const wanted = rewards.find(({ id }) => id === rewardId);
    const only = rewards.length === 1 ? rewards[0] : undefined;
    const isFresh = only?.levels.every(({ completedAt }) => !completedAt);
    const shown = wanted ?? (isFresh ? only : undefined);
    const initialLevelIndex = wanted ? latestLevelOf(wanted) : 0;
    const params = { rewardSetId: shown?.id, initialLevelIndex, cardId, widgetKey };
    if (shown) this.navigate({ route: 'RewardDetail', title, params });
    else this.navigate({ route: 'RewardsList', title, params: { cardId, widgetKey } });
  }
}
