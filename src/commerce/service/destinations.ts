/** Where an order goes: to an address, a store, a machine, a table. */
import { getField, getText } from '@/core/util/objects';
import type { Place } from '@/data/records/places/place';
import { findNearestPlace, isAbroad } from '@/places/placeFacts';
import type { Destination, Position } from '../bagRecord';
import type { AddressParts, ConvenienceStore, FulfillmentChoice } from '../fulfillment/fulfillmentChoice';
import { DestinationType, FulfillmentType, PickupLocationType } from '../vocabulary';

const MINUTE = 60_000;
/** How long somebody is taken to be at a table or a machine, unless their check-in says otherwise. */
const PRESENCE_MINUTES = 30;

/** For addresses that come as one line only: those of older versions and of stores that nobody knows. */
export function parseAddress(text: string): AddressParts {
  return {
    street: text,
    postCode: /\b\d{6}\b/.exec(text)?.[0] ?? '',
    unit: /(?:#|unit)\s*(\d+-\d+)/i.exec(text)?.[1] ?? '',
    city: 'Singapore',
    country: 'SG',
  };
}

const ofAddress = ({ address = '', addressParts, shortAddress, addressLabel }: FulfillmentChoice): Destination => ({
  ...(addressParts ?? parseAddress(address)),
  street: addressParts?.street || address,
  type: DestinationType.PRIVATE,
  formatted: address,
  short: shortAddress,
  name: addressLabel,
});

function ofConvenienceStore(store: ConvenienceStore): Destination {
  const { id, name, brand, addressList, external } = store;
  const { crm } = external ?? {};
  const [address] = addressList ?? [];
  const { street = '', city = '', state = '', postCode = '', country = '', ...details } = address ?? {};
  return {
    ...details,
    street,
    city,
    state,
    postCode,
    country,
    external,
    id,
    name,
    type: DestinationType.CSTORE,
    locationType: PickupLocationType.CSTORE,
    storeId: crm?.storeId ?? id,
    placeId: crm?.crmId ?? crm?.storeId ?? id,
    brand: brand?.short,
    geo: details.geo ?? store.geo,
  };
}

type Location = NonNullable<FulfillmentChoice['location']>;

/** What kind of place it is, and its id under the name that such places have for it. */
function kindOf(
  { type, pickupType }: FulfillmentChoice,
  id: string | undefined,
): Pick<Destination, 'type'> & Partial<Destination> {
  if (type === FulfillmentType.VENDING || pickupType === PickupLocationType.VENDING) {
    return { type: DestinationType.VENDING, machineId: id };
  }
  if (type === FulfillmentType.DINEIN) return { type: DestinationType.DINEIN };
  if (pickupType === PickupLocationType.CSTORE) {
    return { type: DestinationType.CSTORE, locationType: PickupLocationType.CSTORE, storeId: id };
  }
  return { type: DestinationType.STORE, storeId: id };
}

const positionsOf = ({ position }: Location): readonly Position[] | undefined =>
  position?.map(({ key, label, value }) => ({ key, label: label || key, value: String(value) }));

function ofLocation(choice: FulfillmentChoice, location: Location): Destination {
  const { id, name, address = '', unit } = location;
  const parsed = parseAddress(address);
  return {
    ...parsed,
    unit: parsed.unit || unit || '',
    state: '',
    name,
    formatted: address,
    placeId: id,
    ...kindOf(choice, id),
    position: positionsOf(location),
  };
}

export function destinationOf(choice: FulfillmentChoice): Destination | undefined {
  const destination = addressOf(choice);
  const { timeZone } = choice;
  return destination && timeZone ? { ...destination, timeZone } : destination;
}

function addressOf(choice: FulfillmentChoice): Destination | undefined {
  const { type, address, location, metadata } = choice;
  if (type === FulfillmentType.DELIVER && address) return ofAddress(choice);
  if (!location) return undefined;
  const isAtConvenienceStore = choice.pickupType === PickupLocationType.CSTORE;
  return isAtConvenienceStore && metadata?.cstore
    ? { ...ofConvenienceStore(metadata.cstore), position: positionsOf(location) }
    : ofLocation(choice, location);
}

/** Of these the phone has no record that would name their clock. */
const ADDRESSES: ReadonlySet<DestinationType> = new Set([DestinationType.PRIVATE, DestinationType.CSTORE]);

/** The clock at an address is taken to be that of the brand's nearest store in the same country. */
export function zoneOf(choice: FulfillmentChoice, stores: readonly Place[]): string | undefined {
  const { type, country, geo } = destinationOf(choice) ?? {};
  if (!type || !ADDRESSES.has(type)) return undefined;
  const there = stores.filter((store) => store.locale?.timeZone && !isAbroad(store, country));
  const [lng, lat] = getField(geo, 'coordinates', 'list') ?? [];
  const isOnMap = typeof lng === 'number' && typeof lat === 'number';
  const nearest = isOnMap ? findNearestPlace(there, { lng, lat }) : there[0];
  return nearest?.locale?.timeZone ?? undefined;
}

const isOnPremise = (type: FulfillmentType): boolean =>
  type === FulfillmentType.DINEIN || type === FulfillmentType.VENDING;

/** Adds what is known of the place; the shop's system may call it by another id. */
export function atPlace(destination: Destination, place: Place, type: FulfillmentType, masterId?: string): Destination {
  const { id, brand, external, addressList, locale } = place;
  const storeId = getText(external, 'crm.storeId');
  const [address] = addressList;
  const now = Date.now();
  const presence = {
    ttl: PRESENCE_MINUTES,
    createdAt: now,
    expiresAt: new Date(now + PRESENCE_MINUTES * MINUTE).toISOString(),
  };
  return {
    ...destination,
    id,
    brand: brand?.short || brand?.long || '',
    ...(locale?.timeZone && { timeZone: locale.timeZone }),
    ...(external ? { external: { crm: { storeId: storeId || id } } } : {}),
    ...(storeId && { placeId: storeId, ...(destination.type === DestinationType.STORE && { storeId }) }),
    ...(masterId && { cardMasterIds: [masterId] }),
    ...(isOnPremise(type) && presence),
    ...(address && {
      house: address.house ?? undefined,
      level: address.level ?? undefined,
      unit: address.unit ?? undefined,
      short: address.short ?? undefined,
      formatted: address.formatted ?? destination.formatted,
      street: address.street ?? destination.street,
      city: address.city ?? destination.city,
      state: address.state ?? destination.state,
      postCode: address.postCode ?? destination.postCode,
      country: address.country || destination.country || 'SG',
      unitLevel: address.level && address.unit ? `#${address.level}-${address.unit}` : undefined,
    }),
  };
}
