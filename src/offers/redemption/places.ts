/** Where an offer may be used, as its records say it, and whether the person is there. */
import { getField, getText, getValue, isObject } from '@/core/util/objects';
import { toNumbers } from '@/data/records/base/rows';
import type { Offer } from '@/data/records/offers/offer';
import { type Coordinates, calculateDistance, isValidPosition } from '@/location/types';

interface Geofence extends Coordinates {
  /** Metres. */
  radius: number;
}

/** Venues and places write their position in one of these ways. */
function positionIn(record: unknown): Coordinates | undefined {
  const [lng, lat] = toNumbers(getField(record, 'geo.coordinates', 'list') ?? []);
  const candidates = [
    record,
    ...['position', 'location', 'center'].map((name) => getValue(record, name)),
    { lat, lng },
  ];
  return candidates.find(isValidPosition);
}

export const extractOfferLocation = ({ place, venue }: Offer): Coordinates | undefined =>
  positionIn(place) ?? positionIn(venue);

function toGeofence(value: unknown): Geofence | undefined {
  const center = positionIn(value);
  const radius = getField(value, 'radius', 'number') ?? 0;
  return center && radius > 0 ? { lat: center.lat, lng: center.lng, radius } : undefined;
}

export const extractOfferGeofence = ({ geofence, place }: Offer): Geofence | undefined =>
  toGeofence(geofence) ?? toGeofence(getValue(place, 'geofence'));

/** Whether a redemption has to say where the person is. */
export const needsPosition = ({ redemption, geofence, place }: Offer): boolean =>
  Boolean(redemption?.channels.includes('store')) || isObject(geofence) || isObject(getValue(place, 'geofence'));

/** An offer without a fence is for anywhere. */
export function validateOfferGeofence(offer: Offer, position: Coordinates): boolean {
  const fence = extractOfferGeofence(offer);
  return !fence || calculateDistance(position, fence) <= fence.radius;
}

const AT_VENUE_METRES = 100;

/** Why the offer can't be used here; nothing when it can. */
export function refusalOfPosition(offer: Offer, position: Coordinates): string | undefined {
  const venue = offer.redemption?.channels.includes('store') && offer.place ? extractOfferLocation(offer) : undefined;
  if (venue && calculateDistance(position, venue) > AT_VENUE_METRES) {
    return 'Offer redemption requires physical presence at venue location';
  }
  return validateOfferGeofence(offer, position) ? undefined : 'Offer not available at current location';
}

export const placeIdOf = ({ place }: Pick<Offer, 'place'>): string | undefined =>
  getText(place, 'placeId') || undefined;

/** A code that names no place is for any. */
export function refusalOfSpot(offer: Offer, spot: unknown): string | undefined {
  const [own, asked] = [placeIdOf(offer), getText(spot, 'placeId')];
  return own && asked && own !== asked ? 'Offer can only be redeemed at the specified venue' : undefined;
}
