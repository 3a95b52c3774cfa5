/** Positions on the earth and ways to travel between them. */

export interface Coordinates {
  /** Degrees. */
  lat: number;
  lng: number;
}

export interface Position extends Coordinates {
  /** Radius of the uncertainty in metres: a larger one is a worse reading. */
  accuracy?: number;
  /** Metres. */
  altitude?: number;
  /** Metres a second. */
  speed?: number;
  /** Degrees from north. */
  heading?: number;
  /** When it was read, in milliseconds on the app's clock. */
  timestamp?: number;
}

const isWithin = (degrees: unknown, bound: number): boolean =>
  typeof degrees === 'number' && Math.abs(degrees) <= bound;

/** For positions from outside: a reading, a link, a page. */
export function isValidPosition(value: unknown): value is Position {
  if (typeof value !== 'object' || value === null) return false;
  return isWithin(Reflect.get(value, 'lat'), 90) && isWithin(Reflect.get(value, 'lng'), 180);
}

export const TransportMode = {
  WALKING: 'walking',
  DRIVING: 'driving',
  TRANSIT: 'transit',
  CYCLING: 'cycling',
} as const;
export type TransportMode = (typeof TransportMode)[keyof typeof TransportMode];

/** Metres a second along the straight line, where nobody knows the route. */
export const TRANSPORT_SPEEDS = { walking: 1.4, driving: 13.9, cycling: 4.2, transit: 8.3 } as const;

/** Whole seconds for so many metres. Modes also come from links and pages: an unknown one counts as driving. */
export function estimateDuration(distance: number, mode: string): number {
  const speeds: Readonly<Record<string, number>> = TRANSPORT_SPEEDS;
  return Math.round(distance / (speeds[mode] ?? TRANSPORT_SPEEDS.driving));
}

export const EARTH_RADIUS_METRES = 6_371_000;

export const toRadians = (degrees: number): number => (degrees * Math.PI) / 180;
export const toDegrees = (radians: number): number => (radians * 180) / Math.PI;

/** Metres along the great circle. */
export function calculateDistance(from: Coordinates, to: Coordinates): number {
  const northward = Math.sin(toRadians(to.lat - from.lat) / 2);
  const eastward = Math.sin(toRadians(to.lng - from.lng) / 2);
  const chord = northward ** 2 + Math.cos(toRadians(from.lat)) * Math.cos(toRadians(to.lat)) * eastward ** 2;
  // Rounding can lift the chord of opposite points above 1, which has no arc sine.
  return 2 * EARTH_RADIUS_METRES * Math.asin(Math.sqrt(Math.min(1, chord)));
}
