/**
 * What the Gaode services reply with, and how it is read.
 *
 * Positions travel longitude first, and a text without a value arrives as an empty list.
 */
import { getCountryCode } from '@/core/countries/countries';
import type { Position } from '@/location/types';
import type { GeocodedAddress, PlaceDetails } from '../types';

/** Begins the types of districts, roads and the like, which have no details of their own. */
const AREA_TYPES = '190';
/** Begins the ids made here, for suggestions that come without one. */
const SYNTHETIC_ID = 'gaode-tip:';

/** Metres, by how far down the service could follow the address. */
const ACCURACY: Readonly<Partial<Record<string, number>>> = {
  门牌号: 5,
  '2': 5,
  街道: 20,
  '1': 20,
  道路: 50,
  '0': 50,
};

export const accuracyOf = (level = ''): number => ACCURACY[level] ?? 100;

/** The regions that the service counts as provinces, by their area codes and names. */
const REGIONS = [
  ['71', '台湾', 'TW'],
  ['81', '香港', 'HK'],
  ['82', '澳门', 'MO'],
] as const;

/** A text, or a list in place of one. */
type Text = string | readonly unknown[] | undefined;

export interface Reply {
  status: string;
  info?: string;
  infocode?: string;
}

export interface RegeoReply extends Reply {
  regeocode?: {
    formatted_address: Text;
    addressComponent: {
      country?: Text;
      province?: Text;
      city?: Text;
      district?: Text;
      adcode?: Text;
      streetNumber?: { street?: Text; number?: Text };
    };
  };
}

export interface GeoReply extends Reply {
  geocodes?: ReadonlyArray<{ location?: Text; level?: string }>;
}

export interface DrivingReply extends Reply {
  route?: { paths?: ReadonlyArray<{ duration: string; distance: string }> };
}

export interface Tip {
  id?: Text;
  name?: Text;
  district?: Text;
  adcode?: Text;
  location?: Text;
  address?: Text;
  typecode?: Text;
}

export interface TipsReply extends Reply {
  tips?: readonly Tip[];
}

interface Poi {
  name?: Text;
  address?: Text;
  location?: Text;
  cityname?: Text;
  pname?: Text;
  adname?: Text;
  adcode?: Text;
  postcode?: Text;
}

export interface PoisReply extends Reply {
  pois?: readonly Poi[];
}

export function normalizeString(value: unknown): string {
  const text = Array.isArray(value) ? value.find(Boolean) : value;
  return typeof text === 'string' ? text : '';
}

/** A municipality is its own province and has no further city. */
function normalizeCity(city: Text, province: string): string {
  const name = normalizeString(city);
  return name === province ? '' : name;
}

function normalizeRegion(country: string, province: string, adcode: string): string {
  const region = REGIONS.find(([code, name]) => adcode.startsWith(code) || province.includes(name));
  if (region) return region[2];
  return (country !== '中国' && getCountryCode(country, 'zh-Hans')) || 'CN';
}

export function parseLocation(value: unknown): Position | null {
  const [lng = Number.NaN, lat = Number.NaN] = normalizeString(value).split(',').map(Number.parseFloat);
  return Number.isFinite(lat) && Number.isFinite(lng) ? { lat, lng, timestamp: Date.now() } : null;
}

export const joined = (separator: string, ...texts: string[]): string => texts.filter(Boolean).join(separator);

export function parseAddress({
  formatted_address,
  addressComponent: component,
}: NonNullable<RegeoReply['regeocode']>): GeocodedAddress {
  const province = normalizeString(component.province);
  return {
    formatted: normalizeString(formatted_address),
    street: normalizeString(component.streetNumber?.street),
    house: normalizeString(component.streetNumber?.number),
    city: normalizeCity(component.city, province),
    district: normalizeString(component.district),
    state: province,
    country: normalizeRegion(normalizeString(component.country), province, normalizeString(component.adcode)),
  };
}

export function parsePoi(poi: Poi): PlaceDetails {
  const province = normalizeString(poi.pname);
  return {
    placeName: normalizeString(poi.name),
    street: normalizeString(poi.address),
    city: normalizeCity(poi.cityname, province),
    district: normalizeString(poi.adname),
    state: province,
    country: normalizeRegion('', province, normalizeString(poi.adcode)),
    postCode: normalizeString(poi.postcode),
    position: parseLocation(poi.location) ?? undefined,
  };
}

export const buildSyntheticTipId = ({ name, adcode, location }: Tip): string =>
  SYNTHETIC_ID + [name, adcode, location].map(normalizeString).join(':');

const isArea = (typecode: unknown): boolean => normalizeString(typecode).startsWith(AREA_TYPES);

/** Whether the service knows more by this id. */
export const hasDetails = (placeId: string, typecode: unknown): boolean =>
  !placeId.startsWith(SYNTHETIC_ID) && !isArea(typecode);

/** A suggestion must be called something, lead somewhere, and be a place. */
export const isUsableTip = ({ name, id, location, typecode }: Tip): boolean =>
  normalizeString(name) !== '' && (normalizeString(id) || normalizeString(location)) !== '' && !isArea(typecode);
