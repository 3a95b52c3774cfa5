import { isObject } from '@/core/util/objects';
import type { Position } from '@/location/types';

/** A position as links and pages write it: "1.35,103.8", or a record. */
export function parseDestination(to: unknown): Position {
  if (typeof to === 'string') {
    const parts = to.split(',').map((part) => part.trim());
    if (parts.length !== 2) throw new Error(`Invalid coordinate format: ${to}. Use "lat,lng" format`);
    const [lat, lng] = parts.map((part) => (part ? Number(part) : Number.NaN));
    if (lat === undefined || lng === undefined || Number.isNaN(lat) || Number.isNaN(lng)) {
      throw new Error(`Invalid coordinates: lat=${parts[0]}, lng=${parts[1]}. Both must be numbers`);
    }
    return { lat, lng, accuracy: 0, timestamp: Date.now() };
  }
  if (isObject(to) && typeof to.lat === 'number' && typeof to.lng === 'number') {
    const { lat, lng, accuracy, timestamp } = to;
    return {
      lat,
      lng,
      accuracy: typeof accuracy === 'number' ? accuracy : 0,
      timestamp: typeof timestamp === 'number' ? timestamp : Date.now(),
    };
  }
  throw new Error('Invalid destination format. Expected "lat,lng" string or {lat, lng} object');
}
