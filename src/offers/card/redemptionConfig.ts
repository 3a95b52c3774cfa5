/** What can be done with an offer now, and how. */
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { calculateOfferState } from '@/data/records/offers/offerState';
import {
  AuthorizationMethodType,
  OfferComputedState,
  OfferKind,
  OfferState,
  RedemptionChannelType,
} from '@/data/records/offers/offerVocabulary';
import { isShareable } from '@/sharing/rules';

/** By the shop's code, by its tag, or by the person alone. */
export type Authorization = 'scan' | 'nfc' | 'none';

/** Why nobody can use it now. */
type Obstacle = 'terminal' | 'expired' | 'transferring' | 'upcoming' | 'no-remain';

interface RedemptionAction {
  /** Where the offer is good, the app's own shop aside. */
  readonly scope: 'store' | 'online' | 'store-and-online';
  readonly authorize: Authorization;
}

export interface RedemptionConfig {
  readonly canRedeem: boolean;
  readonly reason?: Obstacle;
  /** Absent when the offer can't be used here and now. */
  readonly action?: RedemptionAction;
  /** To be copied before the offer's own actions lead somewhere. */
  readonly code?: string;
  /** The staff wants to see the code. */
  readonly showCodeAfterRedeem: boolean;
  readonly canShare: boolean;
  /** The bag takes it off by itself. */
  readonly canShop: boolean;
  readonly isVoucher: boolean;
  readonly buttonLabel?: string;
  readonly actions: readonly PlainObject[];
}

const OVER: readonly (string | null)[] = [
  OfferState.TRANSFERRED,
  OfferState.FULLY_REDEEMED,
  OfferState.CANCELLED,
  OfferState.REDEEMED,
  OfferState.AUTHORIZED,
];
const AHEAD: readonly string[] = [OfferComputedState.UPCOMING, OfferComputedState.SCHEDULED, OfferState.PENDING];

/** Nothing for a way of authorising that this version doesn't know. */
function authorizationOf({ redemption, options }: Offer): Authorization | undefined {
  const { SCAN, NFC } = AuthorizationMethodType;
  const wanted = redemption?.authorize ?? null;
  if (wanted === SCAN || wanted === NFC) return wanted;
  if (wanted !== null) return undefined;
  const usual = options?.authorize;
  return usual === SCAN || usual === NFC ? usual : 'none';
}

const actionsOf = ({ options }: Offer): PlainObject[] => [options?.actions ?? []].flat().filter(isObject);

/** Whoever uses it holds its code out to the staff. */
export const hasCodeForStaff = (offer: Offer): boolean =>
  Boolean(offer.barcode) &&
  offer.options?.skipCode !== true &&
  authorizationOf(offer) === 'none' &&
  actionsOf(offer).length === 0;

function obstacleOf(offer: Offer, now: Date): Obstacle | undefined {
  const computed = calculateOfferState(offer, now);
  if (OVER.includes(offer.state)) return 'terminal';
  if (computed === OfferComputedState.EXPIRED) return 'expired';
  if (offer.state === OfferState.TRANSFERRING) return 'transferring';
  if (AHEAD.includes(computed)) return 'upcoming';
  const { remain } = offer.redemption ?? {};
  return typeof remain === 'number' && remain <= 0 ? 'no-remain' : undefined;
}

/** An offer that names no place is good in the store; one for the app's shop alone nowhere else. */
function actionOf(offer: Offer): RedemptionAction | undefined {
  const authorize = authorizationOf(offer);
  const channels: readonly string[] = offer.redemption?.channels ?? [];
  const isOnline = [RedemptionChannelType.ONLINE, 'web'].some((channel) => channels.includes(channel));
  const isInStore = channels.includes(RedemptionChannelType.STORE);
  if (!authorize || (!isInStore && !isOnline && channels.includes(RedemptionChannelType.ORVIK))) return undefined;
  return { scope: isOnline ? (isInStore ? 'store-and-online' : 'online') : 'store', authorize };
}

export function resolveRedemptionConfig(offer: Offer, now = new Date()): RedemptionConfig {
  const { kind, redemption, options, code } = offer;
  const isVoucher = kind === OfferKind.VOUCHER || options?.payment === true;
  const closed = {
    canRedeem: false,
    showCodeAfterRedeem: false,
    canShare: false,
    canShop: false,
    isVoucher,
    actions: [],
  };
  const reason = obstacleOf(offer, now);
  if (reason && reason !== 'upcoming') return { ...closed, reason };
  const canShop = redemption?.channels.includes(RedemptionChannelType.ORVIK) ?? false;
  const open = { ...closed, canShop, canShare: isShareable(offer) };
  if (reason) return { ...open, reason };
  const action = actionOf(offer);
  return {
    ...open,
    canRedeem: action !== undefined,
    action,
    code: code?.store || code?.instore || code?.online || undefined,
    showCodeAfterRedeem: options?.skipCode !== true,
    buttonLabel: options?.buttonLabel || undefined,
    actions: actionsOf(offer),
  };
}
