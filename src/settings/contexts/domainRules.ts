import { CONTEXT_DETECTION_CONSTANTS, ContextPriority, ContextType } from './vocabulary';

const { CONTEXT_EXPIRY_DAYS, MAX_CONTEXTS_PER_PERSON } = CONTEXT_DETECTION_CONSTANTS.DEFAULTS;
const DAY_MS = 86_400_000;
const MAX_LIMIT = 1000;

/** Tastes in brands outlive those in shops, and times of day change soonest. */
const LIFETIME_DAYS: ReadonlyMap<string, number> = new Map([
  [ContextType.TEMPORAL, 7],
  [ContextType.CATEGORY, 30],
  [ContextType.MERCHANT, 30],
  [ContextType.BRAND, 60],
]);

const PRIORITIES = [
  [10, ContextPriority.CRITICAL],
  [5, ContextPriority.HIGH],
  [2, ContextPriority.MEDIUM],
] as const;

export const ContextDomainService = {
  calculateDefaultExpiry(): Date {
    const expiry = new Date();
    expiry.setDate(expiry.getDate() + CONTEXT_EXPIRY_DAYS);
    return expiry;
  },

  calculateContextPriority(_contextType: string, count: number): number {
    return PRIORITIES.find(([least]) => count >= least)?.[1] ?? ContextPriority.LOW;
  },

  validateContextLimits(currentCount: number, adding = 1): boolean {
    return currentCount + adding <= MAX_CONTEXTS_PER_PERSON;
  },

  shouldExpireContext(since: Date, contextType: string): boolean {
    const days = Math.floor((Date.now() - since.getTime()) / DAY_MS);
    return days > (LIFETIME_DAYS.get(contextType) ?? CONTEXT_EXPIRY_DAYS);
  },

  /** How often counts more than how long ago. */
  calculatePatternConfidence(frequency: number, daysSinceLast: number): number {
    return 0.7 * Math.min(frequency / 10, 1) + 0.3 * Math.max(0, 1 - daysSinceLast / 30);
  },

  validateQueryOptions({ limit, offset }: { limit?: number; offset?: number }): { isValid: boolean; errors: string[] } {
    const errors = [
      limit !== undefined && limit < 1 && 'Limit must be at least 1',
      limit !== undefined && limit > MAX_LIMIT && `Limit cannot exceed ${MAX_LIMIT} for performance reasons`,
      offset !== undefined && offset < 0 && 'Offset cannot be negative',
    ].filter((error) => error !== false);
    return { isValid: errors.length === 0, errors };
  },
};
