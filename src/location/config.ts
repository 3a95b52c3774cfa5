/** The measures that the parts of the location floor go by; times in milliseconds, distances in metres. */

export const DEFAULT_LOCATION_CONFIG = {
  positionTimeout: 2000,
  /** Between two readings while the phone is followed. */
  trackingDistance: 50,
  /** A reading this good is worth keeping, and good enough to check in with. */
  goodAccuracyThreshold: 65,
  /** A reading worse than this says too little to be answered at all. */
  lowAccuracyThreshold: 500,
  positionCacheTTL: 300_000,
  geocodingCacheSize: 50,
  etaCacheSize: 20,
  /** How far from a spot one may stand to check in. */
  defaultSpotRange: 65,
} as const;

export const LOCATION_ERRORS = {
  PERMISSION_DENIED: 'Location permission denied by user',
  POSITION_UNAVAILABLE: 'GPS position unavailable',
  TIMEOUT: 'GPS acquisition timeout',
  SERVICE_UNAVAILABLE: 'Location service temporarily unavailable',
} as const;

/** Slower than the maximum is worth a warning. */
export const PERFORMANCE_TARGETS = {
  GPS_ACQUISITION_TARGET: 2000,
  GPS_ACQUISITION_MAX: 5000,
  GEOCODING_TARGET: 500,
  GEOCODING_MAX: 2000,
} as const;

/** A position that is good enough for countries and travel times, and cheap. */
export const COARSE_FIX = { timeout: 5000, maximumAge: 30_000, enableHighAccuracy: false } as const;
