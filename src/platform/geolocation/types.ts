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

export interface PositionWatchOptions {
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

/** Place search and directions of the phone itself. Failures carry `code` and `message`. */
export interface NativePlaces {
  isAvailable(): Promise<boolean>;
  reverseGeocode(latitude: number, longitude: number, language?: string): Promise<unknown>;
  forwardGeocode(address: string, language?: string): Promise<unknown>;
  calculateETA(request: Record<string, unknown>): Promise<unknown>;
  autocomplete(request: Record<string, unknown>): Promise<unknown>;
  getPlaceDetails(placeId: string): Promise<unknown>;
  cancelAllRequests(): void;
}
