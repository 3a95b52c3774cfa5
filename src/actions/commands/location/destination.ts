import type { Position } from '@/location/types';
import { type CommandData, numberIn, textIn } from '../../command/data';

/** A position as links and pages write it: "1.35,103.8", or a record. */
export function parseDestination(data: CommandData, name: string): Position {
  const [latitude, longitude] = [numberIn(data, `${name}.lat`), numberIn(data, `${name}.lng`)];
  if (latitude !== undefined && longitude !== undefined) {
    const accuracy = numberIn(data, `${name}.accuracy`) ?? 0;
    return { lat: latitude, lng: longitude, accuracy, timestamp: numberIn(data, `${name}.timestamp`) ?? Date.now() };
  }
  const to = textIn(data, name);
  if (to !== undefined) {
    const parts = to.split(',').map((part) => part.trim());
    if (parts.length !== 2) throw new Error(`Invalid coordinate format: ${to}. Use "lat,lng" format`);
    const [lat, lng] = parts.map((part) => (part ? Number(part) : Number.NaN));
    if (lat === undefined || lng === undefined || Number.isNaN(lat) || Number.isNaN(lng)) {
      throw new Error(`Invalid coordinates: lat=${parts[0]}, lng=${parts[1]}. Both must be numbers`);
    }
    return { lat, lng, accuracy: 0, timestamp: Date.now() };
  }
  throw new Error('Invalid destination format. Expected "lat,lng" string or {lat, lng} object');
}
