/**
 * Reads the description of a spot. It comes from printed codes, tags and actions of others: only
 * the known fields pass, and only with sound values.
 */
import { messageOf } from '@/core/errors/caught';
import { DEFAULT_LOCATION_CONFIG } from '../config';
import { type Coordinates, calculateDistance, isValidPosition, type Position } from '../types';
import {
  SpotValidationErrorCode as ErrorCode,
  type GPSOptions,
  type SpotData,
  type SpotIssue,
  type SpotValidation,
  type UserPosition,
  SpotValidationWarningCode as WarningCode,
} from './types';

interface ParsedSpot extends SpotValidation {
  /** Only when valid. */
  spotData?: SpotData;
}

const isFilledText = (value: unknown): boolean => typeof value === 'string' && value.trim() !== '';
const isPositive = (value: unknown): boolean => typeof value === 'number' && value > 0;

function isLabelledValue(entry: unknown): boolean {
  const { key, value }: { key?: unknown; value?: unknown } = Object(entry);
  return typeof key === 'string' && (typeof value === 'string' || typeof value === 'number');
}

const TEXT = { isSound: isFilledText, rule: 'a non-empty string' };
const POSITIVE = { isSound: isPositive, rule: 'a positive number' };
const LABELLED_VALUES = {
  isSound: (value: unknown): boolean => SpotDataParser.isValidPositionArray(value),
  rule: 'an array of objects with key and value properties',
};

const CHECKS = [
  { field: 'type', ...TEXT, code: ErrorCode.INVALID_SPOT_TYPE },
  { field: 'placeId', ...TEXT, code: ErrorCode.INVALID_PLACE_ID },
  { field: 'position', ...LABELLED_VALUES, code: ErrorCode.INVALID_FIELD_VALUE },
  { field: 'name', ...TEXT, code: ErrorCode.INVALID_FIELD_VALUE },
  { field: 'ttl', ...POSITIVE, code: ErrorCode.INVALID_FIELD_VALUE },
  { field: 'radius', ...POSITIVE, code: ErrorCode.INVALID_FIELD_VALUE },
  { field: 'resourceId', ...TEXT, code: ErrorCode.INVALID_SPOT_ID },
] as const;

/** Taken over unchecked: whoever measures by them looks at them then. */
const UNCHECKED = ['coordinates', 'geo'] as const;

const SHORT_TTL_MINUTES = 5;
const LARGE_RADIUS_METRES = 1000;

type Fields = Readonly<Record<string, unknown>>;

interface Findings {
  errors: SpotIssue[];
  warnings: SpotIssue[];
}

const refused = (errors: SpotIssue[]): ParsedSpot => ({ valid: false, errors, warnings: [] });

/** Of a phone near a spot. Beside the rules of a check-in, which take the place's position as well. */
interface Proximity {
  valid: boolean;
  /** Metres; -1 where it was not measured. */
  distance: number;
  accuracy: number;
  userPosition: UserPosition;
  spotPosition: Position | null;
  error?: string;
}
const NEAR = { maxDistance: 100, minAccuracy: DEFAULT_LOCATION_CONFIG.goodAccuracyThreshold };

/** What the description itself says of the spot's position, if that is one. */
export function getStatedPosition({ coordinates, geo }: Pick<SpotData, 'coordinates' | 'geo'>): Coordinates | null {
  if (isValidPosition(coordinates)) return { lat: coordinates.lat, lng: coordinates.lng };
  const point = { lat: geo?.coordinates?.[1], lng: geo?.coordinates?.[0] };
  return isValidPosition(point) ? point : null;
}

export class SpotDataParser {
  /** Takes JSON text or what it decodes to. */
  static parseSpotData(input: unknown): ParsedSpot {
    let data: unknown;
    try {
      data = typeof input === 'string' ? JSON.parse(input) : input;
    } catch (cause) {
      const details = { error: messageOf(cause) };
      return refused([{ code: ErrorCode.INVALID_JSON, message: 'Invalid JSON format in spot data', details }]);
    }
    // A code may hold any JSON: a number or null has no fields, like an empty record.
    const fields: Fields = Object(data);
    const missing = SpotDataParser.validateRequiredFields(fields).errors;
    const errors = missing.length > 0 ? missing : SpotDataParser.validateFieldTypes(fields).errors;
    if (errors.length > 0) return refused(errors);

    const names = [...CHECKS.map(({ field }) => field), ...UNCHECKED].filter((name) => fields[name] !== undefined);
    const spotData = Object.fromEntries(names.map((name) => [name, fields[name]])) as unknown as SpotData;
    const warnings: SpotIssue[] = [];
    SpotDataParser.addValidationWarnings(spotData, warnings);
    return { valid: true, errors: [], warnings, spotData };
  }

  static validateRequiredFields({ placeId }: Fields): Findings {
    const isMissing = placeId === undefined || placeId === null;
    const message = 'Missing required field: placeId';
    const errors = isMissing ? [{ code: ErrorCode.MISSING_REQUIRED_FIELD, message, field: 'placeId' }] : [];
    return { errors, warnings: [] };
  }

  static validateFieldTypes(data: Fields): Findings {
    const errors = CHECKS.filter(({ field, isSound }) => data[field] !== undefined && !isSound(data[field])).map(
      ({ field, rule, code }) => ({ code, message: `${field} must be ${rule}`, field }),
    );
    return { errors, warnings: [] };
  }

  static addValidationWarnings({ ttl, radius, position }: SpotData, warnings: SpotIssue[]): void {
    if (ttl !== undefined && ttl < SHORT_TTL_MINUTES) {
      const message = `Spot TTL is very short: ${ttl} minutes`;
      warnings.push({ code: WarningCode.SPOT_EXPIRES_SOON, message, field: 'ttl' });
    }
    if (radius !== undefined && radius > LARGE_RADIUS_METRES) {
      const message = `Spot radius is very large: ${radius} meters`;
      warnings.push({ code: WarningCode.UNKNOWN_SPOT_TYPE, message, field: 'radius' });
    }
    if (position?.length === 0) {
      const message = 'Spot has no position information';
      warnings.push({ code: WarningCode.DEPRECATED_VERSION, message, field: 'position' });
    }
  }

  static isValidPositionArray(value: unknown): boolean {
    return Array.isArray(value) && value.every(isLabelledValue);
  }

  static async validateGPSProximity(
    spotData: Pick<SpotData, 'coordinates' | 'geo' | 'radius'>,
    userPosition: UserPosition,
    options: GPSOptions = {},
  ): Promise<Proximity> {
    const { maxDistance, minAccuracy } = { ...NEAR, ...options };
    const stated = getStatedPosition(spotData);
    const { accuracy = 0 } = userPosition;
    const spotPosition = stated && { ...stated, accuracy: spotData.radius, timestamp: Date.now() };
    const unmeasured = { valid: false, distance: -1, accuracy, userPosition, spotPosition };
    if (accuracy > minAccuracy) {
      return { ...unmeasured, error: `GPS accuracy too low: ${accuracy}m (required: ${minAccuracy}m)` };
    }
    if (!stated) return { ...unmeasured, error: 'No coordinates available for spot' };
    const distance = calculateDistance(userPosition, stated);
    const valid = distance <= maxDistance;
    const error = valid ? undefined : `User too far from spot: ${distance.toFixed(1)}m (max: ${maxDistance}m)`;
    return { ...unmeasured, valid, distance, ...(error && { error }) };
  }
}
