import type { Reward } from '@/data/records/rewards/reward';
import type { Results } from '@/platform/database/types';

/** What the person has, newest first. Those of any card without one. */
export function heldRewards(all: Results<Reward>, cardId?: string | null): Results<Reward> {
  const held = all
    .filtered('deletedAt == null && visible != false && state != "cancelled" && when.withdrawn == null')
    .filtered('purgeTime == null || purgeTime > $0', new Date())
    .sorted('createdAt', true);
  return cardId ? held.filtered('cardId == $0', cardId) : held;
}
