/**
 * Reads the description of a spot. It comes from printed codes, tags and actions of others: only
 * the known fields pass, and only with sound values.
 */
import { messageOf } from '@/core/errors/caught';
import { type Coordinates, isValidPosition } from '../types';
import {
  SpotValidationErrorCode as ErrorCode,
  type SpotData,
  type SpotIssue,
  type SpotValidation,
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
  isSound: (value: unknown): boolean => Array.isArray(value) && value.every(isLabelledValue),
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

function findErrors(data: Readonly<Record<string, unknown>>): SpotIssue[] {
  if (data.placeId === undefined || data.placeId === null) {
    const message = 'Missing required field: placeId';
    return [{ code: ErrorCode.MISSING_REQUIRED_FIELD, message, field: 'placeId' }];
  }
  return CHECKS.filter(({ field, isSound }) => data[field] !== undefined && !isSound(data[field])).map(
    ({ field, rule, code }) => ({ code, message: `${field} must be ${rule}`, field }),
  );
}

function findWarnings({ ttl, radius, position }: SpotData): SpotIssue[] {
  const warnings: SpotIssue[] = [];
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
  return warnings;
}

const refused = (errors: SpotIssue[]): ParsedSpot => ({ valid: false, errors, warnings: [] });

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
    const fields: Readonly<Record<string, unknown>> = Object(data);
    const errors = findErrors(fields);
    if (errors.length > 0) return refused(errors);

    const names = [...CHECKS.map(({ field }) => field), ...UNCHECKED].filter((name) => fields[name] !== undefined);
    const spotData = Object.fromEntries(names.map((name) => [name, fields[name]])) as unknown as SpotData;
    return { valid: true, errors: [], warnings: findWarnings(spotData), spotData };
  }
}
