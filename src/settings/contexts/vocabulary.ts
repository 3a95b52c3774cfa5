/** Kinds of context that are kept of a person, and what the data of each kind holds. */

export const ContextType = {
  CATEGORY: 'category',
  MERCHANT: 'merchant',
  BRAND: 'brand',
  GENERAL: 'general',
  LOCATION: 'location',
  TEMPORAL: 'temporal',
  SOCIAL: 'social',
} as const;
export type ContextType = (typeof ContextType)[keyof typeof ContextType];

/** Named marks on a scale from 1 to 10, readable both ways. */
export const ContextPriority = {
  LOW: 1,
  MEDIUM: 5,
  HIGH: 8,
  CRITICAL: 10,
  1: 'LOW',
  5: 'MEDIUM',
  8: 'HIGH',
  10: 'CRITICAL',
} as const;

export const CONTEXT_DETECTION_CONSTANTS = {
  SERVICE_NAME: 'ContextDetectionService',
  ERRORS: {
    INVALID_PERSON_ID: 'INVALID_PERSON_ID',
    INVALID_CONTEXT_TYPE: 'INVALID_CONTEXT_TYPE',
    INVALID_CONTEXT_DATA: 'INVALID_CONTEXT_DATA',
    CONTEXT_NOT_FOUND: 'CONTEXT_NOT_FOUND',
    ANALYSIS_FAILED: 'ANALYSIS_FAILED',
    VALIDATION_FAILED: 'VALIDATION_FAILED',
  },
  DEFAULTS: {
    ANALYSIS_CONFIDENCE_THRESHOLD: 0.7,
    MAX_CONTEXTS_PER_PERSON: 100,
    CONTEXT_EXPIRY_DAYS: 90,
    PATTERN_DETECTION_MIN_FREQUENCY: 3,
  },
} as const;

export class ContextDetectionError extends Error {
  override readonly name = 'ContextDetectionError';

  constructor(
    message: string,
    readonly code: string,
    readonly details?: { originalError?: unknown },
  ) {
    super(message);
  }
}

export interface CategoryContextData {
  /** Score by category key; it only grows. */
  affinityScores: Record<string, number>;
  preferences: unknown[];
  lastInteraction: Date | string;
  frequency: number;
}
export interface BrandContextData {
  /** Score by brand key; it only grows. */
  brandAffinities: Record<string, number>;
  brandInteractions: Record<string, number>;
  /** Brand keys in the order met. */
  brandPreferences: string[];
  lastBrandInteraction: Date | string;
  metadata?: unknown;
}

export const isValidContextType = (value: unknown): value is ContextType =>
  Object.values(ContextType).some((type) => type === value);

export const isValidContextPriority = (value: unknown): value is number =>
  typeof value === 'number' && value >= ContextPriority.LOW && value <= ContextPriority.CRITICAL;

const holds =
  <Data extends object = Record<string, unknown>>(...fields: string[]) =>
  (data: unknown): data is Data =>
    typeof data === 'object' && data !== null && fields.every((field) => field in data);

export const isCategoryContextData = holds<CategoryContextData>('preferences', 'affinityScores');
export const isMerchantContextData = holds('favoriteStores', 'visitFrequency');
export const isBrandContextData = holds<BrandContextData>('brandAffinities', 'brandPreferences');
export const isGeneralContextData = holds('interests', 'behaviorPatterns', 'preferences');
export const isLocationContextData = holds('preferredRegions', 'frequentLocations');
export const isTemporalContextData = holds('preferredHours', 'dayPreferences');
export const isSocialContextData = holds('influenceFactors', 'networkPreferences');
