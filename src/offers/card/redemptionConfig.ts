/** What can be done with an offer now, and how. */
import { isObject, type PlainObject } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { calculateOfferState } from '@/data/records/offers/offerState';
import {
  AuthorizationMethodType,
  OfferComputedState,
  OfferState,
  RedemptionChannelType,
} from '@/data/records/offers/offerVocabulary';

/** By the shop's code, by its tag, or by the person alone. */
export type Authorization = 'scan' | 'nfc' | 'none';

export interface RedemptionConfig {
  /** Absent when the offer can't be used here and now. */
  readonly authorize?: Authorization;
  /** To be copied before the offer's own actions lead somewhere. */
  readonly code?: string;
  /** The staff wants to see the code. */
  readonly showsCode: boolean;
  readonly canShare: boolean;
  /** The bag takes it off by itself. */
  readonly canShop: boolean;
  readonly buttonLabel?: string;
  readonly actions: readonly PlainObject[];
}

const OVER: readonly (string | null)[] = [
  OfferState.TRANSFERRED,
  OfferState.FULLY_REDEEMED,
  OfferState.CANCELLED,
  OfferState.REDEEMED,
  OfferState.AUTHORIZED,
  OfferState.TRANSFERRING,
];
const AHEAD: readonly string[] = [OfferComputedState.UPCOMING, OfferComputedState.SCHEDULED, OfferState.PENDING];
const STORE_OR_ONLINE: readonly string[] = [RedemptionChannelType.STORE, RedemptionChannelType.ONLINE, 'web'];

const CLOSED: RedemptionConfig = { showsCode: false, canShare: false, canShop: false, actions: [] };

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

export function resolveRedemptionConfig(offer: Offer, now = new Date()): RedemptionConfig {
  const { state, redemption, options, shareModes, code } = offer;
  const computed = calculateOfferState(offer, now);
  const isUsedUp = typeof redemption?.remain === 'number' && redemption.remain <= 0;
  if (OVER.includes(state) || computed === OfferComputedState.EXPIRED) return CLOSED;
  const channels = redemption?.channels ?? [];
  const canShop = channels.includes(RedemptionChannelType.ORVIK);
  const open: RedemptionConfig = { ...CLOSED, canShop, canShare: state === OfferState.ACTIVE && shareModes.length > 0 };
  if (AHEAD.includes(computed)) return open;
  if (isUsedUp) return CLOSED;
  const isOnlyInApp = canShop && !channels.some((channel) => STORE_OR_ONLINE.includes(channel));
  return {
    ...open,
    authorize: isOnlyInApp ? undefined : authorizationOf(offer),
    code: code?.store || code?.instore || code?.online || undefined,
    showsCode: options?.skipCode !== true,
    buttonLabel: options?.buttonLabel || undefined,
    actions: actionsOf(offer),
  };
}
