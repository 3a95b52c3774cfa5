/** How it stands with the vouchers that full levels give. */
import { isOver as isPast } from '@/core/time/period';
import type { Offer } from '@/data/records/offers/offer';
import { isOfferShown } from '@/data/records/offers/offerQuery';
import { OfferState } from '@/data/records/offers/offerVocabulary';
import { RewardState } from '@/data/records/rewards/reward';
import type { RewardInstance } from '@/data/records/rewards/rewardInstance';
import type { RewardLevel } from '@/data/records/rewards/rewardParts';

export interface VoucherFacts {
  readonly status: 'active' | 'redeemed' | 'expired';
  readonly redeemedAt?: Date;
  readonly endTime?: Date;
  /** Also one that is over: people look up what they had. */
  readonly canOpen: boolean;
}

/** By the offer's id. One that isn't on the phone is missing. */
export type Vouchers = ReadonlyMap<string, VoucherFacts>;

/** Honoured at the till, used up, or given away: there is nothing left of it for the person. */
const GONE: readonly (OfferState | null)[] = [
  OfferState.REDEEMED,
  OfferState.FULLY_REDEEMED,
  OfferState.AUTHORIZED,
  OfferState.TRANSFERRED,
];

export function voucherFacts(offer: Offer, now: Date): VoucherFacts {
  const { state, when, redemption, deletedAt, visible } = offer;
  const redeemedAt = when?.redeemed ?? when?.authorized ?? undefined;
  const endTime = offer.endTime ?? undefined;
  const canOpen = isOfferShown(offer, now);
  const isUsedUp = (redemption?.remain ?? 1) < 1 && Boolean(when?.redeemed);
  if (GONE.includes(state) || isUsedUp) return { status: 'redeemed', redeemedAt, endTime, canOpen };
  const isTakenBack = state === OfferState.CANCELLED || Boolean(deletedAt) || visible === false;
  const isOver = isTakenBack || isPast(endTime, now);
  return { status: isOver ? 'expired' : 'active', endTime, canOpen };
}

export interface LevelVoucher {
  readonly offerId?: string;
  readonly status: VoucherFacts['status'];
  readonly redeemedAt?: Date;
  readonly endTime?: Date;
  readonly canOpen: boolean;
}

/** What a full level gives, as far as the phone knows. Without the voucher itself the level's own times count. */
export function voucherOfLevel(
  { instance: { endTime }, state }: RewardInstance,
  level: RewardLevel,
  vouchers: Vouchers,
  now: Date,
): LevelVoucher {
  const [offerId] = level.offerIds;
  const own = level.offerIds.map((id) => vouchers.get(id));
  const first = own[0];
  const used = own.find((voucher) => voucher?.status === 'redeemed');
  const known = used ?? first;
  const end = first?.endTime ?? level.discount?.endTime ?? level.endTime ?? endTime ?? undefined;
  if (level.fullyRedeemedAt && !known) {
    return { offerId, status: 'redeemed', redeemedAt: level.fullyRedeemedAt, endTime: end, canOpen: false };
  }
  // One that is still to come is due, however long ago the card was filled.
  const isOver = offerId ? isPast(end, now) : state === RewardState.EXPIRED;
  const status = level.fullyRedeemedAt ? 'redeemed' : (known?.status ?? (isOver ? 'expired' : 'active'));
  return { offerId, status, redeemedAt: known?.redeemedAt, endTime: end, canOpen: first?.canOpen ?? false };
}
