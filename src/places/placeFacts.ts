/** What is read of a place wherever places are shown: where it is, in which country, and what it is called. */
import { getCountryCode } from '@/core/countries/countries';
import { hasTranslation, translateFromData } from '@/core/i18n/translate';
import { getLanguage } from '@/core/locale/locale';
import { AddressType } from '@/data/records/person/contact';
import type { Place } from '@/data/records/places/place';
import { type Coordinates, calculateDistance } from '@/location/types';
import type { MapRegion } from '@/platform/map/types';

type Located = Pick<Place, 'lat' | 'lng' | 'geo'>;

/** Nothing for a place that nobody put on the map: one at 0, 0 lies in the sea and counts as such. */
export function getPlaceCoords({ lat, lng, geo }: Located): Coordinates | undefined {
  const [geoLng, geoLat] = geo?.coordinates ?? [];
  const point = { lat: lat ?? geoLat ?? Number.NaN, lng: lng ?? geoLng ?? Number.NaN };
  const isKnown = Number.isFinite(point.lat) && Number.isFinite(point.lng) && (point.lat !== 0 || point.lng !== 0);
  return isKnown ? point : undefined;
}

/** Addresses name their country by its code or its name. */
export const getPlaceCountry = ({ addressList }: Pick<Place, 'addressList'>): string | undefined =>
  getCountryCode(addressList[0]?.country, getLanguage());

/** The code of the country in which a store stands, for maps. */
export function regionCodeFromPlace({ addressList }: Pick<Place, 'addressList'>): string | undefined {
  const { country } = addressList.find(({ type }) => type === AddressType.STORE) ?? addressList[0] ?? {};
  const code = getCountryCode(country, getLanguage());
  return code && /^[A-Z]{2}$/.test(code) ? code : undefined;
}

/** Degrees; a few streets. */
export const DEFAULT_MAP_ZOOM_DELTA = 0.02;

export const regionFromPosition = ({ lat, lng }: Coordinates, delta = DEFAULT_MAP_ZOOM_DELTA): MapRegion => ({
  latitude: lat,
  longitude: lng,
  latitudeDelta: delta,
  longitudeDelta: delta,
});

export function regionFromPlace(place: Located, delta?: number): MapRegion | null {
  const point = getPlaceCoords(place);
  return point ? regionFromPosition(point, delta) : null;
}

/** Over a border places look near on the map only. A country that nobody knows is no other one. */
export function isAbroad(place: Pick<Place, 'addressList'>, country: string | null | undefined): boolean {
  const home = country ? getPlaceCountry(place) : undefined;
  return home !== undefined && home !== getCountryCode(country, getLanguage());
}

export interface PlaceWithDistance<P extends Place = Place> {
  readonly place: P;
  /** Metres; none without a position, without coordinates or over a border. */
  readonly distance?: number;
}

export const measurePlaces = <P extends Place>(
  places: readonly P[],
  position: Coordinates | null | undefined,
  country?: string | null,
): PlaceWithDistance<P>[] =>
  places.map((place) => {
    const point = position && !isAbroad(place, country) ? getPlaceCoords(place) : undefined;
    return position && point ? { place, distance: calculateDistance(position, point) } : { place };
  });

const distanceOf = ({ distance = Number.POSITIVE_INFINITY }: PlaceWithDistance): number => distance;

/** Those without a distance come last; whatever is as far keeps its order. */
export const nearestFirst = <P extends PlaceWithDistance>(places: readonly P[]): P[] =>
  [...places].sort((one, other) => Math.sign(distanceOf(one) - distanceOf(other) || 0));

/** Of two that are as far, the first. */
export function findNearestPlace<P extends Place>(places: readonly P[], position: Coordinates): P | null {
  const [nearest] = nearestFirst(measurePlaces(places, position));
  return nearest?.distance === undefined ? null : nearest.place;
}

/** "Harbour View (Level 2)" is a title and a tag. */
export function extractTag(name: string | null | undefined): { title: string; tag?: string } {
  const text = name ?? '';
  // One step after the other: a single expression for all takes minutes with a name of many blanks.
  const begin = text.search(/\s\([^)]/);
  const end = text.indexOf(')', begin);
  const title = text.slice(0, Math.max(begin, 0)).trim();
  return title && end > 0 ? { title, tag: text.slice(begin + 2, end) } : { title: text };
}

/** What the brand calls its places, in the language of the app where it is a usual word; as it stands in a sentence. */
export function getCategoryLabel(count: number, category?: string, plural?: string): string {
  const form = count === 1 ? 'singular' : 'plural';
  const keyOf = (word: string): string => `placeCategories.${word.toLowerCase()}.${form}`;
  const own = count === 1 ? category : plural;
  const usual = category && hasTranslation(keyOf(category)) ? translateFromData(keyOf(category)) : own;
  return (usual || translateFromData(keyOf('place'))).toLocaleLowerCase();
}
