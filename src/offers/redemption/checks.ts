/** All that is asked before an offer is used up. The first refusal ends it, and nothing is written before. */
import { AppError, Source } from '@/core/errors/appError';
import { OFFER } from '@/core/errors/codes';
import type { PartyServices } from '@/core/services';
import { type PlainObject, textsIn } from '@/core/util/objects';
import type { Offer } from '@/data/records/offers/offer';
import { calculateStateByKind, isRedeemable } from '@/data/records/offers/offerState';
import { OfferComputedState, type OfferDisplayState, OfferState } from '@/data/records/offers/offerVocabulary';
import type { CheckinMethodType } from '@/location/spots/types';
import type { Position } from '@/location/types';
import { validateTiming, validateVersion } from '@/scanning/codeValidity';
import { matchOfferItems } from './offerItems';
import { refusalOfPosition, refusalOfSpot } from './places';

/** What the shop's code or tag has said. */
export interface AuthorizationData {
  method?: string;
  action?: string;
  data?: {
    startTime?: Date | string | number | null;
    endTime?: Date | string | number | null;
    minAppVersion?: string | null;
    masterIds?: readonly string[];
    merchantIds?: readonly string[];
    cardMasterIds?: readonly string[];
    through?: PlainObject;
  };
}

export interface CheckedOptions {
  channel?: CheckinMethodType;
  items?: readonly PlainObject[];
  authorizationData?: AuthorizationData;
  /** Where the person is. */
  location?: Position;
  spot?: PlainObject;
}

export type RedemptionCards = Pick<PartyServices['cardRepository'], 'findById' | 'findOneActiveById'>;

/** Refusals that people read in their own words; all others read as "not here, not now". */
const CODES: Readonly<Partial<Record<OfferDisplayState, string>>> = {
  [OfferState.REDEEMED]: OFFER.OFFER_WAS_REDEEMED,
  [OfferState.FULLY_REDEEMED]: OFFER.OFFER_WAS_REDEEMED,
  [OfferComputedState.CHECKEDIN]: OFFER.OFFER_WAS_REDEEMED,
  [OfferComputedState.USED]: OFFER.OFFER_WAS_REDEEMED,
  [OfferComputedState.EXPIRED]: OFFER.OFFER_HAS_END,
};

export const refused = (message: string, code: string = OFFER.OFFER_QUALIFY_FAILED): AppError =>
  new AppError({ code, message, source: Source.VALIDATION });

export const offerMissing = (id: string): AppError => refused(`Offer with id ${id} not found`, OFFER.OFFER_NOT_FOUND);

function requireUsableState(offer: Offer): void {
  if (isRedeemable(offer)) return;
  const state = calculateStateByKind(offer);
  throw refused(`Offer is not redeemable. Current state: ${state}`, CODES[state]);
}

/** Whom a code is for. */
export type AuthorizedScope = Pick<
  NonNullable<AuthorizationData['data']>,
  'masterIds' | 'merchantIds' | 'cardMasterIds'
>;

async function isInScope(
  { masterId, merchantId, cardId }: Offer,
  data: AuthorizedScope,
  cards: RedemptionCards,
): Promise<boolean> {
  const [masterIds, merchantIds, cardMasterIds] = [data.masterIds, data.merchantIds, data.cardMasterIds].map(textsIn);
  if (masterIds?.length) return masterIds.includes(masterId);
  if (!merchantIds?.length && !cardMasterIds?.length) return true;
  if (merchantId && merchantIds?.includes(merchantId)) return true;
  const card = cardMasterIds?.length && cardId ? await cards.findById(cardId) : null;
  return Boolean(card && cardMasterIds?.includes(card.masterId));
}

export async function validateAuthorizationScope(
  offer: Offer,
  data: AuthorizedScope,
  cards: RedemptionCards,
): Promise<void> {
  if (!(await isInScope(offer, data, cards))) throw refused('Authorization failed: scope mismatch');
}

export function validateActionTiming(data: NonNullable<AuthorizationData['data']>): void {
  validateTiming(data);
  validateVersion(data);
}

/** Without a channel nothing has to be authorised: the checkout uses offers up in that way. */
export async function validateChannelAuthorization(
  offer: Offer,
  { channel, authorizationData }: { readonly channel?: string; readonly authorizationData?: AuthorizationData },
  cards: RedemptionCards,
): Promise<void> {
  const authorize = offer.redemption?.authorize;
  const { action, data } = authorizationData ?? {};
  // The code of yesterday's door opens nothing, whether the offer asks for a code or not.
  if (data) validateActionTiming(data);
  if (!channel || !authorize) return;
  if (authorize === 'scan' && channel !== 'qr') throw refused('Offer requires QR code authorization');
  if (authorize === 'nfc' && channel !== 'nfc') throw refused('Offer requires NFC authorization');
  if (!authorizationData) throw refused(`Authorization required via ${authorize}`);
  if (!data || !action) throw refused('Invalid authorization data format');
  if (action !== 'authorize') throw refused('Invalid authorization action');
  await validateAuthorizationScope(offer, data, cards);
}

function refuseFor(reason: string | undefined): void {
  if (reason) throw refused(reason);
}

export const validateSpotRequirements = (offer: Offer, spot: unknown): void => refuseFor(refusalOfSpot(offer, spot));

export const validateOfferLocation = (offer: Offer, position: Position, spot?: unknown): void =>
  refuseFor(refusalOfSpot(offer, spot) ?? refusalOfPosition(offer, position));

export async function requireRedeemable(
  offer: Offer,
  personId: string,
  options: CheckedOptions,
  cards: RedemptionCards,
): Promise<void> {
  const { location, spot, items } = options;
  if (offer.cardId && !(await cards.findOneActiveById(offer.cardId))) {
    throw refused('Offer is not available — associated card is inactive');
  }
  requireUsableState(offer);
  if (offer.personId && offer.personId !== personId) throw refused('Offer is not available for this person');
  await validateChannelAuthorization(offer, options, cards);
  validateSpotRequirements(offer, spot);
  if (location) validateOfferLocation(offer, location, spot);
  if (items && offer.items?.length && !matchOfferItems(items, offer.items)) {
    throw refused('Items do not match offer requirements');
  }
}
