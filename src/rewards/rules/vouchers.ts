/** How it stands with the vouchers that full levels give. */
import type { Offer } from '@/data/records/offers/offer';
import { OfferState } from '@/data/records/offers/offerVocabulary';
import type { Reward } from '@/data/records/rewards/reward';
import type { RewardLevel } from '@/data/records/rewards/rewardParts';

export interface VoucherFacts {
  readonly status: 'active' | 'redeemed' | 'expired';
  readonly redeemedAt?: Date;
  readonly endTime?: Date;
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

export function voucherFacts({ state, when, redemption, endTime }: Offer, now: Date): VoucherFacts {
  const redeemedAt = when?.redeemed ?? when?.authorized ?? undefined;
  const isUsedUp = (redemption?.remain ?? 1) < 1 && Boolean(when?.redeemed);
  const end = endTime ?? undefined;
  if (GONE.includes(state) || isUsedUp) return { status: 'redeemed', redeemedAt, endTime: end };
  const isOver = state === OfferState.CANCELLED || (end !== undefined && end < now);
  return { status: isOver ? 'expired' : 'active', endTime: end };
}

export interface LevelVoucher {
  readonly offerId?: string;
  readonly status: VoucherFacts['status'];
  readonly redeemedAt?: Date;
  readonly endTime?: Date;
  /** The phone has it, so that it can be opened. */
  readonly isHere: boolean;
}

/** What a full level gives, as far as the phone knows. Without the voucher itself the level's own times count. */
export function voucherOfLevel(
  { endTime }: Pick<Reward, 'endTime'>,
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
    return { offerId, status: 'redeemed', redeemedAt: level.fullyRedeemedAt, endTime: end, isHere: false };
  }
  const isOver = end !== undefined && end < now;
  const status = level.fullyRedeemedAt ? 'redeemed' : (known?.status ?? (isOver ? 'expired' : 'active'));
  return { offerId, status, redeemedAt: known?.redeemedAt, endTime: end, isHere: first !== undefined };
}
