/** What the phone's positioning says, in the app's terms: positions, and errors with codes. */
import { AppError } from '@/core/errors/appError';
import { LOCATION } from '@/core/errors/codes';
import { geolocation } from '@/platform/geolocation';
import type { PositionReading } from '@/platform/geolocation/types';
import { getOffset } from '@/remote/api/clock';
import { DEFAULT_LOCATION_CONFIG, LOCATION_ERRORS } from './config';
import { locationError } from './errors';
import type { Position } from './types';

/** By the codes of the phone's position errors. */
const READING_ERRORS: ReadonlyMap<unknown, readonly [code: string, message: string]> = new Map([
  [1, [LOCATION.LOCATION_PERMISSION_DENIED, LOCATION_ERRORS.PERMISSION_DENIED]],
  [2, [LOCATION.LOCATION_UNAVAILABLE, LOCATION_ERRORS.POSITION_UNAVAILABLE]],
  [3, [LOCATION.LOCATION_TIMEOUT, LOCATION_ERRORS.TIMEOUT]],
]);

export function toLocationError(failure: unknown): AppError {
  if (failure instanceof AppError) return failure;
  const { code, message }: { code?: unknown; message?: unknown } = Object(failure);
  const text = code === undefined && typeof message === 'string' ? message : 'Unknown location error';
  const [knownCode, knownMessage] = READING_ERRORS.get(code) ?? [LOCATION.LOCATION_UNAVAILABLE, text];
  return locationError(knownCode, knownMessage, failure instanceof Error ? failure : undefined);
}

/** Readings carry the phone's own time; everything else goes by the server's. */
export function fromGeolocation({ latitude, longitude, timestamp, accuracy, ...motion }: PositionReading): Position {
  return {
    lat: latitude,
    lng: longitude,
    accuracy,
    altitude: motion.altitude ?? undefined,
    speed: motion.speed ?? undefined,
    heading: motion.heading ?? undefined,
    timestamp: timestamp + getOffset(),
  };
}

/** A new reading: a watch that ends with whatever comes first. Its failures carry the phone's own words. */
export function readPosition(enableHighAccuracy: boolean, timeout: number): Promise<Position> {
  return new Promise((resolve, reject) => {
    const end = (): void => {
      clearTimeout(timer);
      endWatch();
    };
    const fail = (message: string): void => {
      end();
      reject(new Error(message));
    };
    const endWatch = geolocation.watch(
      { enableHighAccuracy, distanceFilter: 0 },
      (reading) => {
        end();
        resolve(fromGeolocation(reading));
      },
      ({ message }) => fail(message || LOCATION_ERRORS.POSITION_UNAVAILABLE),
    );
    const timer = setTimeout(() => fail(LOCATION_ERRORS.TIMEOUT), timeout);
  });
}

/** Fails for a reading that says too little to go by. */
export function requireAccuracy({ accuracy = 0 }: Position): void {
  const threshold = DEFAULT_LOCATION_CONFIG.lowAccuracyThreshold;
  if (accuracy <= threshold) return;
  const message = `GPS accuracy too low: ${accuracy}m`;
  throw locationError(LOCATION.LOCATION_LOW_ACCURACY, message, undefined, { accuracy, threshold });
}
