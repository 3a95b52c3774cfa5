/**
 * No screen uses this yet: theirs are in `hooks/rewardsWithVouchers.ts`.
 * The person's stamp cards for screens: all that can be seen, or one by its id, and how it stands with their vouchers.
 */

import { useMemo, useState } from 'react';
import { getPartyServices } from '@/core/services';
import { useTimePassing } from '@/core/time/useTimePassing';
import { onHeldCards, useHeldCardIds } from '@/data/hooks/cards';
import { useRealmQuery, useRecordTime, whereIn } from '@/data/hooks/live';
import type { Offer } from '@/data/records/offers/offer';
import { OfferState } from '@/data/records/offers/offerVocabulary';
import type { Reward } from '@/data/records/rewards/reward';
import { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { isRewardEarning } from '@/data/records/rewards/rewardQuery';
import type { Stored } from '@/platform/database/types';
import { useRewardToLookAt } from './hooks/rewardsWithVouchers';
import { shownRewards } from './rules/shownRewards';
import { type VoucherFacts, voucherFacts } from './rules/vouchers';

/** Records are there with the first drawing, and follow by themselves. What can't be done says so to who does it. */
const READ: { readonly loading: boolean; readonly error: string | null } = { loading: false, error: null };

const collectStamp = async (rewardId: string) => ({
  rewardId,
  ...(await getPartyServices().rewardRepository.collectStamp(rewardId)),
});
const markAsViewed = (rewardId: string): Promise<void> => getPartyServices().rewardService.markAsViewed(rewardId);

export function useRewards() {
  const [readAt, setReadAt] = useState(0);
  const recordTime = useRecordTime().getTime();
  const now = useMemo(() => new Date(Math.max(readAt, recordTime)), [readAt, recordTime]);
  const cardIds = useHeldCardIds();
  const rewards = useRealmQuery<Reward>('Reward', (all) => shownRewards(all, now).filtered(onHeldCards(), cardIds), [
    now,
    cardIds,
  ]);
  const activeRewards = useMemo(() => rewards.filter((reward) => isRewardEarning(reward, now)), [rewards, now]);
  const refreshRewards = async (): Promise<void> => setReadAt(Date.now());
  return { ...READ, rewards, activeRewards, refreshRewards, collectStamp, markAsViewed };
}

export function useReward(rewardId?: string | null) {
  return { ...READ, reward: useRewardToLookAt(rewardId ?? '')[0] };
}

const viewOf = (reward: Stored<Reward>): RewardInstance => new RewardInstance(reward as RewardInstance['instance']);

export function useRewardInstances() {
  const { rewards, activeRewards, ...rest } = useRewards();
  const views = useMemo(() => rewards.map(viewOf), [rewards]);
  return { ...rest, rewards: views, activeRewards: useMemo(() => activeRewards.map(viewOf), [activeRewards]) };
}

export function useRewardInstance(rewardId?: string | null) {
  const { reward, ...rest } = useReward(rewardId);
  return { ...rest, reward: useMemo(() => reward && viewOf(reward), [reward]) };
}

export type OfferDisplayStatus = VoucherFacts['status'] | 'fully_redeemed' | 'unknown';

/** Used up in all its parts, or given away. */
const FULLY: readonly (OfferState | null)[] = [OfferState.FULLY_REDEEMED, OfferState.TRANSFERRED];

/** By the offers' ids: how each stands, when it was used, and when it ends. */
export function useOfferStates(offerIds: readonly string[]) {
  const key = offerIds.join();
  const ids = useMemo(() => (key ? key.split(',') : []), [key]);
  const offers = useRealmQuery<Offer>('Offer', whereIn('id', ids), [ids]);
  const now = useTimePassing(offers.map(({ endTime }) => endTime));
  return useMemo(() => {
    const states = new Map<string, OfferDisplayStatus>(ids.map((id) => [id, 'unknown']));
    const redeemedAt = new Map<string, Date>();
    const endTimes = new Map<string, Date>();
    for (const offer of offers) {
      const facts = voucherFacts(offer, now);
      states.set(offer.id, FULLY.includes(offer.state) ? 'fully_redeemed' : facts.status);
      if (facts.redeemedAt) redeemedAt.set(offer.id, facts.redeemedAt);
      if (facts.endTime) endTimes.set(offer.id, facts.endTime);
    }
    return [states, redeemedAt, endTimes] as const;
  }, [ids, offers, now]);
}
