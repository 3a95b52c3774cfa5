/** What a checkout sends, worked out before anybody pays. */
import { AppError } from '@/core/errors/appError';
import { Service, SYSTEM } from '@/core/errors/codes';
import { logger } from '@/core/log/logger';
import type { Place } from '@/data/records/places/place';
import type { Bag } from '../bag';
import type { BagRecord, Destination } from '../bagRecord';
import { type CheckoutPayload, fromBag, type Order, toCheckoutPayload } from '../orders';
import { findObstacle } from '../policy/obstacles';
import { CheckoutType, THROUGH_ORVIK } from '../vocabulary';
import type { CheckoutDecision, CheckoutRequest } from './checkout';
import { resolveStaffAttribution } from './staff';

const log = logger('CheckoutOrchestrator');
const GUEST = 'guest';

export interface Places {
  getPlaceById(id: string): Promise<Place | null>;
}

export const systemError = (message: string, cause?: unknown): AppError =>
  new AppError({ code: SYSTEM.SYSTEM_ORDER_ERROR, message, cause });

export function determineCheckoutType({
  policy,
  totalPrice,
}: Pick<BagRecord, 'policy' | 'totalPrice'>): CheckoutDecision {
  const paymentsEnabled = policy?.payments?.enabled !== false;
  const withPayments = totalPrice === 0 ? CheckoutType.ZERO_TOTAL : CheckoutType.PAID;
  const type = paymentsEnabled ? withPayments : CheckoutType.FREE;
  return { type, skipPayment: type !== CheckoutType.PAID, totalPrice, paymentsEnabled };
}

/** For whoever orders without a screen that keeps the person from it. */
export function validateCheckoutPrerequisites(bag: Bag): void {
  if (bag.items.length === 0)
    throw new AppError({ code: Service.ORDER.ORDER_INVALID, message: 'Cannot checkout empty bag' });
  const reason = findObstacle(bag, false)?.reason;
  if (reason === 'fulfillment') throw systemError('Fulfillment method is required');
  if (reason) throw systemError(`The bag can’t be ordered: ${reason}`);
}

export async function buildCheckoutPayload(request: CheckoutRequest, places: Places): Promise<CheckoutPayload> {
  const { bagData: bag, cardId, userId, guest = false, type, through } = request;
  if (!bag.masterId) throw systemError('The bag belongs to no program');
  const personId = guest ? GUEST : userId;
  const staff = guest ? await resolveStaffAttribution(cardId) : undefined;
  return toCheckoutPayload({
    order: await withPlace(fromBag({ bag, cardId, personId, guest }), places),
    type,
    cardId: guest ? undefined : cardId,
    through: { type: THROUGH_ORVIK, ...through, ...staff },
    guest,
    capture: true,
  });
}

/** The courier gets the place's own address and position. */
async function withPlace(order: Order, places: Places): Promise<Order> {
  const { destination } = order.fulfillment ?? {};
  const placeId = destination?.id ?? destination?.placeId;
  if (!order.fulfillment || !destination || !placeId) return order;
  try {
    const place = await places.getPlaceById(placeId);
    if (!place) return order;
    return { ...order, fulfillment: { ...order.fulfillment, destination: addressedAt(destination, place) } };
  } catch (cause) {
    log.warn('The place of an order can’t be read', { placeId }, cause);
    return order;
  }
}

function addressedAt(destination: Partial<Destination>, { addressList, geo }: Place): Partial<Destination> {
  const [address] = addressList;
  const { geo: _position, ...known } = destination;
  return {
    ...known,
    street: address?.street ?? known.street,
    state: address?.state ?? known.state,
    postCode: address?.postCode ?? known.postCode,
    ...(geo?.coordinates.length === 2 && { geo: { type: 'Point', coordinates: [...geo.coordinates] } }),
  };
}
