/** Stamp cards and their vouchers as they are now. */
import { useMemo } from 'react';
import { useTimePassing } from '@/core/time/useTimePassing';
import { useRealmQuery, useRecordTime, whereIn } from '@/data/hooks/live';
import type { Offer } from '@/data/records/offers/offer';
import type { Reward } from '@/data/records/rewards/reward';
import { RewardInstance } from '@/data/records/rewards/rewardInstance';
import { shownRewards } from '../rules/shownRewards';
import { type Vouchers, voucherFacts } from '../rules/vouchers';

const momentsOf = ({ startTime, endTime, levels }: Reward) => [
  startTime,
  endTime,
  ...levels.flatMap((level) => [level.endTime, level.discount?.endTime]),
];

/** Anew whenever one changes, and when the time of one comes or goes. */
function useRewardsWithVouchers(records: readonly Reward[]) {
  const ids = records.flatMap(({ levels }) => levels.flatMap(({ offerIds }) => [...offerIds]));
  const offers = useRealmQuery<Offer>('Offer', whereIn('id', ids), [ids.join()]);
  const momentsOfOffers = offers.flatMap(({ startTime, activeTime, endTime }) => [startTime, activeTime, endTime]);
  const now = useTimePassing([...records.flatMap(momentsOf), ...momentsOfOffers]);
  return useMemo(() => {
    const vouchers: Vouchers = new Map(offers.map((offer) => [offer.id, voucherFacts(offer, now)]));
    // One without levels has nothing to show.
    const begun = records.filter(({ levels }) => levels.length > 0);
    return {
      rewards: begun.map((reward) => new RewardInstance(reward as RewardInstance['instance'])),
      vouchers,
      now,
    };
  }, [records, offers, now]);
}

export function useRewardsOfCard(cardId: string) {
  const now = useRecordTime();
  return useRewardsWithVouchers(
    useRealmQuery<Reward>('Reward', (all) => shownRewards(all, now, cardId), [now, cardId]),
  );
}

/** Also one that its brand has taken back meanwhile: it doesn't vanish before the person's eyes. */
export const useRewardToLookAt = (id: string) =>
  useRealmQuery<Reward>('Reward', (all) => all.filtered('id == $0 && deletedAt == null && visible != false', id), [id]);

export function useRewardWithVouchers(id: string) {
  const { rewards, vouchers, now } = useRewardsWithVouchers(useRewardToLookAt(id));
  return { reward: rewards[0], vouchers, now };
}
