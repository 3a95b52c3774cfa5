export interface PositionReading {
  latitude: number;
  longitude: number;
  accuracy: number;
  altitude: number | null;
  speed: number | null;
  heading: number | null;
  /** Device time, not corrected by the server's clock. */
  timestamp: number;
}

export interface PositionError {
  /** 1 refused, 2 unavailable, 3 timed out. */
  code: 1 | 2 | 3;
  message: string;
}

interface PositionWatchOptions {
  enableHighAccuracy: boolean;
  /** Metres that the phone must have moved before the next reading. */
  distanceFilter: number;
}

export interface Geolocation {
  /** Returns the function that ends the watch. */
  watch(
    options: PositionWatchOptions,
    onReading: (reading: PositionReading) => void,
    onError: (error: PositionError) => void,
  ): () => void;
  /** The phone's own geocoder; absent in browsers and on phones without the module. */
  readonly places: NativePlaces | null;
}

export interface NativeAddress {
  country?: string;
  postCode?: string;
  locality?: string;
  administrativeArea?: string;
  subLocality?: string;
  subAdministrativeArea?: string;
  thoroughfare?: string;
  subThoroughfare?: string;
  name?: string;
}

interface NativePosition {
  lat: number;
  lng: number;
  accuracy?: number;
}

interface NativeTravelTime {
  destination: NativePosition;
  mode: string;
  /** Seconds. */
  duration: number;
  /** Metres. */
  distance: number;
  timestamp: number;
}

interface NativeSuggestion {
  id: string;
  description: string;
  title: string;
  subtitle: string;
}

/** Place search and directions of the phone itself. Failures carry `code` and `message`. */
export interface NativePlaces {
  isAvailable(): Promise<boolean>;
  reverseGeocode(
    latitude: number,
    longitude: number,
    language: string | null,
  ): Promise<{ address: NativeAddress; position: NativePosition; confidence: number; timestamp: number }>;
  forwardGeocode(address: string, language: string | null): Promise<NativePosition[]>;
  calculateETA(
    fromLatitude: number,
    fromLongitude: number,
    toLatitude: number,
    toLongitude: number,
    mode: string,
  ): Promise<NativeTravelTime>;
  autocomplete(query: string, originLatitude: number, originLongitude: number): Promise<NativeSuggestion[]>;
  getPlaceDetails(
    title: string,
    subtitle: string,
    originLatitude: number,
    originLongitude: number,
    language: string,
  ): Promise<{ address: NativeAddress; position: NativePosition }>;
  cancelAllRequests(): Promise<void>;
}
