/** The store to which a card's screen leads: where the person is checked in, else the nearest one. */
import { findStores } from '@/cards/stores';
import { getPartyServices } from '@/core/services';
import type { Place } from '@/data/records/places/place';
import { getNavigationService, type NavigationService } from '@/location/navigation';
import { type Coordinates, type Position, TransportMode } from '@/location/types';
import { getPlaceCoords, measurePlaces, nearestFirst } from '@/places/placeFacts';
import { checkLocationPermission } from '@/settings/permissions/locationPermission';

export interface NearestStore {
  readonly name: string;
  /** Absent for a place that nobody put on the map. */
  readonly point: Coordinates | undefined;
  readonly atPlace: boolean;
  readonly mode: TransportMode;
  /** Metres along a straight line. */
  readonly distance: number;
  /** Seconds; absent when nobody knows, or nobody would go there now. */
  readonly duration?: number;
}

export interface StoreSearch {
  readonly hasPlaces: boolean;
  readonly nearest: NearestStore | null;
  /** What the search started from; a few steps away the answer is the same. */
  readonly position?: Position;
  /** What knew the way; absent when nobody was asked. */
  readonly navigationService?: NavigationService;
}

const SEARCH_RADIUS = 160_000;
const LONGEST_WAY = 7200;

/** A check-in names the place itself: no position is needed. */
async function findCheckIn(cardId: string, stores: readonly Place[]): Promise<Place | null> {
  const { cardService, spotSessionManager, placeRepository } = getPartyServices();
  const sessions = [await cardService.getShiftSession(cardId), await spotSessionManager.getActiveSession(cardId)];
  for (const placeId of sessions.map((session) => session?.placeId)) {
    if (!placeId) continue;
    const place = stores.find(({ id }) => id === placeId) ?? (await placeRepository.findById(placeId));
    if (place) return place;
  }
  return null;
}

async function findPosition(): Promise<{ readonly position: Position; readonly country?: string } | null> {
  if (!(await checkLocationPermission())) return null;
  const { locationService } = getPartyServices();
  const known = locationService.getLocationContext();
  if (known) return known;
  return locationService.getCurrentPosition().then(
    (position) => ({ position }),
    () => null,
  );
}

interface Candidate {
  readonly place: Place;
  readonly point: Coordinates;
  readonly distance: number;
}

/** Stores beyond a border look near on the map only. */
function findClosest(stores: readonly Place[], position: Position, country: string | undefined): Candidate | undefined {
  // Of two that are as far, the brand's own comes first.
  const [{ place, distance = Number.POSITIVE_INFINITY } = {}] = nearestFirst(measurePlaces(stores, position, country));
  const point = place && getPlaceCoords(place);
  return point && distance <= SEARCH_RADIUS ? { place, point, distance } : undefined;
}

async function describeWay(
  { place, point, distance }: Candidate,
  from: Position,
  navigation: NavigationService | undefined,
): Promise<NearestStore> {
  const store = { name: place.name ?? '', point, distance: Math.round(distance) };
  const unknown = { ...store, mode: TransportMode.DRIVING, atPlace: false };
  if (!navigation) return unknown;
  try {
    const mode = navigation.getOptimalTransportMode(distance);
    const { duration, atPlace } = await navigation.getETA(point, mode, from);
    return duration < LONGEST_WAY ? { ...store, mode, atPlace, duration } : { ...store, mode, atPlace: false };
  } catch {
    return unknown;
  }
}

export async function findNearestStore(cardId: string): Promise<StoreSearch> {
  const stores = await findStores(cardId);
  const checkedIn = await findCheckIn(cardId, stores);
  if (checkedIn) {
    const here = { atPlace: true, mode: TransportMode.WALKING, distance: 0, duration: 0 };
    return { hasPlaces: true, nearest: { ...here, name: checkedIn.name ?? '', point: getPlaceCoords(checkedIn) } };
  }
  if (stores.length === 0) return { hasPlaces: false, nearest: null };
  const found = await findPosition();
  if (!found) return { hasPlaces: true, nearest: null };
  const closest = findClosest(stores, found.position, found.country);
  const { position } = found;
  if (!closest) return { hasPlaces: true, nearest: null, position };
  const navigationService = await getNavigationService().catch(() => undefined);
  const nearest = await describeWay(closest, position, navigationService);
  return { hasPlaces: true, nearest, position, navigationService };
}
