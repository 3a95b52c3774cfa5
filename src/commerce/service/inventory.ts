/** Whether a bag can be had in the way, at the place and at the time that are wanted, and what is left of its things. */

import { AppError } from '@/core/errors/appError';
import { COMMERCE } from '@/core/errors/codes';
import { getField, getText } from '@/core/util/objects';
import { call, type RemoteService } from '@/remote/service';
import type { Bag } from '../bag';
import { getFulfillmentPolicy } from '../bag/methods';
import type { BagItem, BagRecord, Destination } from '../bagRecord';
import { orderFailure } from '../orders/orderFailure';
import { getQuantityConstraints } from '../policy/quantities';
import { DestinationType, FulfillmentType, isFulfillmentType } from '../vocabulary';
import { nameOfWay, type PresenceSources, TYPES_ON_PREMISE } from './presence';
import type { VariantState } from './products';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
const USUAL_DURATION = 60;

/** What somebody wants to know about a way to get the bag. */
export interface FulfillmentRequest {
  readonly requestedType: FulfillmentType;
  /** Of the place. */
  readonly locationId?: string;
  readonly scheduledTime?: Date;
  readonly destination?: Destination;
  readonly customerLocation?: unknown;
}

export interface FulfillmentCheck {
  readonly isValid: boolean;
  readonly availableOptions: ReadonlyArray<{ readonly type: FulfillmentType; readonly available: boolean }>;
  readonly errors: readonly string[];
  readonly warnings: readonly string[];
}

interface InventoryCheck extends Pick<FulfillmentCheck, 'isValid' | 'errors' | 'warnings'> {
  readonly items: ReadonlyArray<{
    readonly itemId: string;
    readonly requestedQuantity: number;
    readonly availableQuantity: number;
    readonly status: 'available' | 'unavailable';
    readonly isAvailable: boolean;
  }>;
}

const PLACE_IDS: Readonly<Partial<Record<string, readonly (keyof Destination)[]>>> = {
  [DestinationType.STORE]: ['id', 'placeId', 'storeId'],
  [DestinationType.CSTORE]: ['id', 'placeId', 'storeId'],
  [DestinationType.DINEIN]: ['id', 'placeId', 'storeId'],
  [DestinationType.PICKUP]: ['id'],
  [DestinationType.VENDING]: ['id', 'placeId', 'machineId'],
};

export const getDestinationId = (destination: Destination | undefined): string | undefined =>
  (PLACE_IDS[destination?.type ?? ''] ?? []).map((name) => getText(destination, name)).find(Boolean);

/** `placeId` is where the person is checked in. */
type AvailabilityContext = FulfillmentRequest & Pick<BagRecord, 'policy'> & { readonly placeId?: string };

const minutesAhead = (time: Date): number => (time.getTime() - Date.now()) / MINUTE;

/** Why not; nothing when it can be had. */
function refusalOf({ requestedType: type, scheduledTime, destination, ...context }: AvailabilityContext) {
  if (!isFulfillmentType(type)) return `Unsupported fulfillment type: ${type}`;
  if (TYPES_ON_PREMISE.has(type)) {
    const isThere = context.placeId && context.placeId === getDestinationId(destination);
    return isThere ? undefined : 'Physical presence required for this fulfillment type';
  }
  if (type === FulfillmentType.DELIVER && scheduledTime && minutesAhead(scheduledTime) * MINUTE <= DAY)
    return 'Delivery must be scheduled at least 1 day in advance';
  if (type !== FulfillmentType.PICKUP || !destination) return undefined;
  const kind = destination.locationType ?? destination.type;
  const rules = getFulfillmentPolicy(context.policy?.fulfillments, type, kind);
  if (!rules) return `Pickup not available for destination type: ${destination.type ?? 'unknown'}`;
  const leadTime = getField(rules, 'leadTime', 'number') ?? 0;
  const isTooSoon = leadTime > 0 && scheduledTime && minutesAhead(scheduledTime) <= leadTime;
  return isTooSoon ? `Pickup requires ${leadTime} minutes advance notice` : undefined;
}

export function validateFulfillmentAvailability(context: AvailabilityContext): FulfillmentCheck {
  const refusal = refusalOf(context);
  const isValid = refusal === undefined;
  return {
    isValid,
    availableOptions: isValid ? [{ type: context.requestedType, available: true }] : [],
    errors: isValid ? [] : [refusal],
    warnings: [],
  };
}

interface Question {
  readonly masterId: string;
  readonly type: FulfillmentType;
  readonly personId: string;
  readonly placeId: string;
  readonly items: readonly BagItem[];
  readonly from?: string;
  readonly duration?: number;
}

/** Asks the place whether it can serve them then. */
const askPlace = (
  remote: Pick<RemoteService, 'call'>,
  { items, from = new Date().toISOString(), duration = USUAL_DURATION, ...question }: Question,
): Promise<unknown> =>
  remote.call('Cards', 'fulfillmentsAvailability', {
    ...question,
    items: items.map(({ id, variantId = '', sku, quantity, title }) => ({
      variantId,
      sku: sku || id,
      quantity,
      title,
    })),
    from,
    duration,
  });

export interface Availability {
  readonly isBusy: boolean;
  /** When they could begin. */
  readonly firstStart?: number;
}

const timeOf = (text: string | undefined): number | undefined => Date.parse(text ?? '') || undefined;

/** Nothing where nobody knows, or where the brand wants nobody to ask. */
export async function checkFulfillmentAvailability(
  remote: Pick<RemoteService, 'call'>,
  personId: string,
  { masterId, fulfillment, items, policy }: Pick<Bag, 'masterId' | 'fulfillment' | 'items' | 'policy'>,
): Promise<Availability | undefined> {
  const { type, destination, scheduled } = fulfillment ?? {};
  const placeId = destination?.placeId;
  if (!masterId || !type || !placeId) return undefined;
  const rules = getFulfillmentPolicy(policy?.fulfillments, type, destination.type);
  if (rules?.availability?.check !== true) return undefined;
  const [start, end] = [scheduled?.minTime, scheduled?.maxTime].map(timeOf);
  const duration = start && end ? Math.round((end - start) / MINUTE) : undefined;
  try {
    const question = { masterId, type, personId, placeId, items, from: scheduled?.minTime, duration };
    const reply = await askPlace(remote, question);
    return {
      isBusy: getField(reply, 'busy', 'flag') === true,
      firstStart: timeOf(getText(reply, 'first.startTime')),
    };
  } catch {
    return undefined;
  }
}

/** What a shop says now of things that lie in a bag: prices, pictures, and how many are left. */
export function updateStatus(items: readonly BagItem[], records: readonly Partial<VariantState>[]): BagItem[] {
  const isAbout = ({ sku, variantId, custom }: Partial<VariantState>, item: BagItem): boolean =>
    (sku ? item.sku === sku : variantId !== undefined && [item.variantId, item.id].includes(variantId)) &&
    (!custom?.id || getText(item, 'metadata.slotId') === custom.id);
  return items.map((item) => {
    const record = records.find((one) => isAbout(one, item));
    if (!record) return item;
    const { remain = 0, unitPrice, images } = record;
    const quantity = remain > 0 ? Math.min(item.quantity, remain) : item.quantity;
    return {
      ...item,
      quantity,
      status: { soldout: remain === 0, inventory: remain },
      ...(unitPrice && { unitPrice, price: unitPrice * quantity }),
      ...(images?.length && { images: images.filter((image) => typeof image === 'string') }),
    };
  });
}

export class InventoryService {
  constructor(
    private readonly bags: { find(cardId: string, bagName: string): Promise<Bag | null> },
    private readonly spotSessionManager: PresenceSources['spotSessionManager'],
  ) {}

  async validateFulfillment(cardId: string, bagName: string, request: FulfillmentRequest): Promise<FulfillmentCheck> {
    try {
      const { policy } = await this.requireBag(cardId, bagName);
      const placeId = await this.findPresence(cardId, request);
      return validateFulfillmentAvailability({ ...request, policy, placeId });
    } catch (cause) {
      throw orderFailure('validate fulfillment', cause);
    }
  }

  /** Whether the place can serve the bag now, and what the shop has said last of each thing in it. */
  async validateInventory(masterId: string, cardId: string, bagName: string, placeId: string): Promise<InventoryCheck> {
    try {
      const { items } = await this.requireBag(cardId, bagName);
      const reply = await askPlace({ call }, { masterId, type: FulfillmentType.STORE, personId: '', placeId, items });
      const isClosed = getField(reply, 'closed', 'flag') === true;
      const isBusy = getField(reply, 'busy', 'flag') === true;
      return {
        isValid: !isClosed && getField(reply, 'availability.check', 'flag') !== false,
        items: items.map((item) => {
          const { id: itemId, quantity: requestedQuantity, status } = item;
          const left = status?.soldout ? 0 : getQuantityConstraints(item, undefined).max;
          const isAvailable = left >= requestedQuantity;
          const availableQuantity = Math.min(requestedQuantity, left);
          return {
            itemId,
            requestedQuantity,
            availableQuantity,
            isAvailable,
            status: isAvailable ? 'available' : 'unavailable',
          };
        }),
        errors: isClosed ? ['Location is currently closed'] : [],
        warnings: isBusy ? ['Location is currently busy - fulfillment may be delayed'] : [],
      };
    } catch (cause) {
      throw orderFailure('validate inventory', cause);
    }
  }

  /** Where the person is checked in for such an order, as long as that is the place that is meant. */
  private async findPresence(cardId: string, { requestedType: type, locationId }: FulfillmentRequest) {
    if (!TYPES_ON_PREMISE.has(type)) return undefined;
    const session = await this.spotSessionManager.getActiveSession(cardId);
    const ways = session?.fulfillments ?? [];
    if (!session || (ways.length > 0 && !ways.some((way) => nameOfWay(way) === type))) return undefined;
    const placeId = session.spot.placeId || session.placeId;
    return locationId && locationId !== placeId ? undefined : placeId;
  }

  private async requireBag(cardId: string, bagName: string): Promise<Bag> {
    const bag = await this.bags.find(cardId, bagName);
    if (bag) return bag;
    throw new AppError({ code: COMMERCE.BAG_NOT_FOUND, message: 'Bag not found' });
  }
}
