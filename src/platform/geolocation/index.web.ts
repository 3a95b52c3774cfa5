import { clock } from '../clock/index.web';
import { inBrowser } from '../host';
import { Listeners } from '../listeners';
import { onReset } from '../standIns/resets';
import type { Geolocation, NativePlaces, PositionError, PositionReading } from './types';

type GivenPosition = Pick<PositionReading, 'latitude' | 'longitude'> & Partial<PositionReading>;

const readings = new Listeners<PositionReading>();
const errors = new Listeners<PositionError>();

const NO_POSITION: PositionError = { code: 2, message: 'No position' };

let reading: PositionReading | undefined;
let error: PositionError | undefined;
let places: NativePlaces | null = null;

/** The browser's own watch, silent as long as a position is given by hand. */
function watchBrowser(
  enableHighAccuracy: boolean,
  onReading: (reading: PositionReading) => void,
  onError: (error: PositionError) => void,
): () => void {
  const isGiven = () => reading !== undefined || error !== undefined;
  const id = navigator.geolocation.watchPosition(
    ({ coords, timestamp }) => {
      const { latitude, longitude, accuracy, altitude, speed, heading } = coords;
      if (!isGiven()) onReading({ latitude, longitude, accuracy, altitude, speed, heading, timestamp });
    },
    ({ code, message }) => {
      if (!isGiven()) onError({ code: code === 1 || code === 3 ? code : 2, message });
    },
    { enableHighAccuracy },
  );
  return () => navigator.geolocation.clearWatch(id);
}

export const geolocation: Geolocation = {
  watch: ({ enableHighAccuracy }, onReading, onError) => {
    const ends = [readings.add(onReading), errors.add(onError)];
    if (inBrowser) ends.push(watchBrowser(enableHighAccuracy, onReading, onError));
    ends.push(
      clock.nextTurn(() => {
        if (reading) onReading({ ...reading, timestamp: clock.deviceNow() });
        else if (error || !inBrowser) onError(error ?? NO_POSITION);
      }),
    );
    return () => {
      for (const end of ends) end();
    };
  },
  get places() {
    return places;
  },
};

export const geolocationControls = {
  setPosition(given: GivenPosition): void {
    error = undefined;
    reading = { accuracy: 10, altitude: null, speed: null, heading: null, timestamp: clock.deviceNow(), ...given };
    readings.tell(reading);
  },
  /** Lets every watch fail until a position is set: 1 refused, 2 unavailable, 3 timed out. */
  failPosition(code: PositionError['code']): void {
    reading = undefined;
    error = { code, message: 'No position' };
    errors.tell(error);
  },
  /** Gives the phone a geocoder of its own. */
  setPlaces(given: NativePlaces | null): void {
    places = given;
  },
};

onReset(() => {
  reading = undefined;
  error = undefined;
  places = null;
});
