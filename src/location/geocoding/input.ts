/** What geocoders are asked with: checks of it, and positions as texts. */
import { LOCATION } from '@/core/errors/codes';
import { locationError } from '../errors';
import { isValidPosition, type Position } from '../types';
import type { GeocodedAddress } from './types';

/** Metres; nobody knows how exact a typed position is. */
const TYPED_ACCURACY = 100;

const invalid = (message: string) => locationError(LOCATION.LOCATION_INVALID_COORDINATES, message);

export function validatePosition({ lat, lng }: Position): void {
  if (typeof lat !== 'number' || typeof lng !== 'number') {
    throw invalid('Invalid position: lat and lng must be numbers');
  }
  if (!(Math.abs(lat) <= 90)) throw invalid('Invalid latitude: must be between -90 and 90');
  if (!(Math.abs(lng) <= 180)) throw invalid('Invalid longitude: must be between -180 and 180');
}

const requireText =
  (what: string) =>
  (text: string): void => {
    if (typeof text !== 'string' || !text.trim()) throw invalid(`Invalid ${what}: must be a non-empty string`);
  };

export const validateAddress = requireText('address');
export const validateAutocompleteQuery = requireText('autocomplete query');
export const validatePlaceId = requireText('place ID');

function positionOf(latitude: string | undefined, longitude: string | undefined): Position | null {
  const position = {
    lat: Number.parseFloat(latitude ?? ''),
    lng: Number.parseFloat(longitude ?? ''),
    accuracy: TYPED_ACCURACY,
    timestamp: Date.now(),
  };
  return isValidPosition(position) ? position : null;
}

const NUMBER = String.raw`(-?\d+(?:\.\d*)?)`;
const UNSIGNED = String.raw`(\d+(?:\.\d*)?)`;

const PAIR = new RegExp(`^${NUMBER},\\s*${NUMBER}$`);

/** Reads "latitude, longitude". */
export function parseCoordinateString(text: string): Position | null {
  const match = PAIR.exec(text.trim());
  return match && positionOf(match[1], match[2]);
}

const labelled = (latitude: string, longitude: string): RegExp =>
  new RegExp(`${latitude}:\\s*${NUMBER},?\\s*${longitude}:\\s*${NUMBER}`);

const SIGNED_FORMS = [PAIR, labelled('lat', 'lng'), labelled('latitude', 'longitude')];
const WITH_DIRECTIONS = new RegExp(`${UNSIGNED}\\s*([ns]),?\\s*${UNSIGNED}\\s*([ew])`);
const SPACED = new RegExp(`^${NUMBER}\\s+${NUMBER}$`);

/** Also "lat: 1.3, lng: 103.8", "37.77 N, 122.42 W" and "1.3 103.8". The first form that fits decides. */
export function parseEnhancedCoordinates(input: string): Position | null {
  const text = input.trim().toLowerCase();
  const signed = SIGNED_FORMS.map((form) => form.exec(text)).find(Boolean);
  if (signed) return positionOf(signed[1], signed[2]);
  const directed = WITH_DIRECTIONS.exec(text);
  if (directed) {
    const [, latitude, northOrSouth, longitude, eastOrWest] = directed;
    return positionOf(`${northOrSouth === 's' ? '-' : ''}${latitude}`, `${eastOrWest === 'w' ? '-' : ''}${longitude}`);
  }
  const spaced = SPACED.exec(text);
  return spaced && positionOf(spaced[1], spaced[2]);
}

/** As most services want it; Gaode has longitude first. */
export const toCoordinateString = ({ lat, lng }: Position): string => `${lat},${lng}`;

export const createCoordinateAddress = ({ lat, lng }: Position): GeocodedAddress => ({
  formatted: `${lat.toFixed(4)}, ${lng.toFixed(4)}`,
});
