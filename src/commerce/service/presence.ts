/**
 * The table, the machine, the shop in which the person is. A bag follows their check-in: it takes the place
 * over, goes along to another one, and lets go of it when the check-in has ended.
 */

import { translate } from '@/core/i18n/translate';
import { logger } from '@/core/log/logger';
import { parseValueToDate } from '@/core/time/dateValues';
import { isOver } from '@/core/time/period';
import { getText } from '@/core/util/objects';
import type { Place } from '@/data/records/places/place';
import type { SpotSession } from '@/location/spots/types';
import { getOpeningStatus, getOpeningStatusText, STATUS, toHoursFulfillmentType } from '@/places/openingHours';
import type { Bag } from '../bag';
import type { BagFulfillment } from '../bagRecord';
import { DestinationType, FulfillmentType, isFulfillmentType } from '../vocabulary';
import { mapMethodToFulfillmentInfo, spotSessionToFulfillmentMethod, tableFeeOf } from './fulfillments';

const log = logger('BagService');

export interface PresenceSources {
  readonly spotSessionManager: {
    getSession(sessionId: string): SpotSession | undefined;
    getActiveSession(cardId: string): Promise<SpotSession | undefined>;
  };
  /** The place, if it is one of the card's. */
  findPlace(cardId: string, placeId: string): Promise<Place | null>;
}

export const TYPES_ON_PREMISE: ReadonlySet<FulfillmentType> = new Set([
  FulfillmentType.DINEIN,
  FulfillmentType.STORE,
  FulfillmentType.VENDING,
]);

/** When the place next opens, as its clock shows it; undefined where it is open, or keeps no hours. */
export function closedUntil(place: Place, type: FulfillmentType, at?: Date): { nextOpenTime?: string } | undefined {
  const fulfillmentType = toHoursFulfillmentType(type);
  const { status, nextOpenTime } = getOpeningStatus(place, { fulfillmentType, checkDate: at });
  return status === STATUS.CLOSED ? { nextOpenTime: nextOpenTime?.toISOString() } : undefined;
}

/** From when on somebody is there again, as `closedUntil` says it. */
export function openingWords(closed: unknown): string | undefined {
  const nextOpenTime = parseValueToDate(getText(closed, 'nextOpenTime'));
  const opening = nextOpenTime && getOpeningStatusText({ status: STATUS.CLOSED, isOpen: false, nextOpenTime });
  return opening ? translate(opening.key, opening.params) : undefined;
}

/** 0 never ends. */
const endOf = ({ expiresAt }: SpotSession): string | undefined =>
  expiresAt > 0 ? new Date(expiresAt).toISOString() : undefined;

const positionKey = (position: readonly { key: string; value: string | number }[] | undefined): string =>
  (position ?? []).map(({ key, value }) => `${key}=${value}`).join();

function isSameSpot({ destination }: BagFulfillment, { spot }: SpotSession): boolean {
  const isSamePlace = [destination?.id, destination?.placeId].includes(spot.placeId);
  return isSamePlace && positionKey(destination?.position) === positionKey(spot.position);
}

function isFromCheckIn({ type, spot, destination }: BagFulfillment): boolean {
  if (spot) return true;
  const { createdAt, ttl, expiresAt, position } = destination ?? {};
  return TYPES_ON_PREMISE.has(type) && Boolean(createdAt || ttl || expiresAt || position?.length);
}

function isPast({ type, spot, destination }: BagFulfillment, { spotSessionManager }: PresenceSources): boolean {
  if (isOver(spot?.expiresAt ?? (TYPES_ON_PREMISE.has(type) ? destination?.expiresAt : undefined))) return true;
  if (!spot?.id) return false;
  const session = spotSessionManager.getSession(spot.id);
  return !session || isOver(endOf(session));
}

/** Scanning the same table again, or staying longer, keeps what was said about it. */
function stayAt(fulfillment: BagFulfillment, session: SpotSession): BagFulfillment {
  const expiresAt = endOf(session);
  const destination = fulfillment.destination && { ...fulfillment.destination, expiresAt };
  return { ...fulfillment, destination, spot: { id: session.sessionId, expiresAt } };
}

/** Check-ins write "dine-in". */
export const nameOfWay = (type: string): string => type.replaceAll('-', '').toLowerCase();

function proposedType({ policy }: Bag, { fulfillments }: SpotSession): FulfillmentType | undefined {
  const offered = policy?.fulfillments ?? {};
  return fulfillments
    .map(nameOfWay)
    .find((type): type is FulfillmentType => isFulfillmentType(type) && Boolean(offered[type]));
}

async function propose(
  bag: Bag,
  type: FulfillmentType,
  session: SpotSession,
  sources: PresenceSources,
): Promise<BagFulfillment | undefined> {
  const { placeId } = session.spot;
  const place = placeId ? await sources.findPlace(bag.cardId ?? '', placeId) : null;
  if (place && closedUntil(place, type)) {
    log.info('The place of a check-in is closed', { placeId, type });
    return undefined;
  }
  return stayAt(mapMethodToFulfillmentInfo(spotSessionToFulfillmentMethod(session, type), bag, place), session);
}

/** A machine at which the person stands needs no appointment. */
const isPickupAtMachine = ({ type, destination }: BagFulfillment): boolean =>
  type === FulfillmentType.PICKUP && destination?.type === DestinationType.VENDING;

async function follow(bag: Bag, sources: PresenceSources): Promise<void> {
  const { fulfillment } = bag;
  const session = await sources.spotSessionManager.getActiveSession(bag.cardId ?? '');
  if (!session?.spot || session.fulfillments.length === 0) return;
  const isHere = fulfillment && isFromCheckIn(fulfillment) && isSameSpot(fulfillment, session);
  if (isHere) {
    bag.fulfillment = stayAt(fulfillment, session);
    return;
  }
  const isAtMachine = session.fulfillments.map(nameOfWay).includes(FulfillmentType.VENDING);
  const givesWay = !fulfillment || isFromCheckIn(fulfillment) || (isAtMachine && isPickupAtMachine(fulfillment));
  const type = givesWay && proposedType(bag, session);
  if (type) bag.fulfillment = await propose(bag, type, session, sources);
}

/** Whoever looks at a bag doesn't have to know why a check-in can't be read. */
export async function followCheckIn(
  bag: Bag,
  sources: PresenceSources,
  { isFixed }: { isFixed: boolean },
): Promise<void> {
  try {
    // First, for a table that is scanned again takes over the new end.
    if (!isFixed) await follow(bag, sources);
    if (bag.fulfillment && isPast(bag.fulfillment, sources)) bag.fulfillment = undefined;
  } catch (cause) {
    log.warn('spot session auto-apply failed', { cardId: bag.cardId }, cause);
  }
}

/** A store that has closed in the meantime hands nothing over. */
export async function leaveClosedPlace(bag: Bag, sources: PresenceSources): Promise<void> {
  const { type, destination, scheduled } = bag.fulfillment ?? {};
  const placeId = destination?.id || destination?.placeId;
  if (!type || type === FulfillmentType.DIGITAL || !placeId) return;
  const place = await sources.findPlace(bag.cardId ?? '', placeId);
  const at = scheduled?.minTime ? new Date(scheduled.minTime) : undefined;
  if (place && closedUntil(place, type, at)) bag.fulfillment = undefined;
}

/** Bags that were filled before the place had a fee. */
export async function addTableFee(bag: Bag, sources: PresenceSources): Promise<void> {
  const { fulfillment } = bag;
  const placeId = fulfillment?.destination?.id || fulfillment?.destination?.placeId;
  if (fulfillment?.type !== FulfillmentType.DINEIN || fulfillment.fee || !placeId) return;
  const place = await sources.findPlace(bag.cardId ?? '', placeId).catch(() => null);
  const fee = place?.dinein?.fee ? tableFeeOf(bag.policy, place) : undefined;
  if (fee) bag.fulfillment = { ...fulfillment, fee };
}
