import type { Reward } from '@/data/records/rewards/reward';
import { RewardQuery } from '@/data/records/rewards/rewardQuery';
import type { Results } from '@/platform/database/types';

/** What cards show of their stamp cards, newest first. Those of any card without one. */
export function shownRewards(all: Results<Reward>, now: Date, cardId?: string | null): Results<Reward> {
  const shown = all.filtered(RewardQuery.shown, now).sorted('createdAt', true);
  return cardId ? shown.filtered('cardId == $0', cardId) : shown;
}
