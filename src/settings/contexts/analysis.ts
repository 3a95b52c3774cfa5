/** What a person's contexts say together, and the checks of their data. Pure: nothing here is stored. */
import { isObject, type PlainObject } from '@/core/util/objects';
import { CONTEXT_DETECTION_CONSTANTS, ContextPriority, ContextType } from './vocabulary';

const { PATTERN_DETECTION_MIN_FREQUENCY } = CONTEXT_DETECTION_CONSTANTS.DEFAULTS;
/** So many contexts of one type make its pattern certain. */
const CERTAIN_FREQUENCY = 10;
const WORTH_A_RECOMMENDATION = 0.5;

export interface ContextPattern {
  id: string;
  type: string;
  pattern: string;
  frequency: number;
  confidence: number;
  lastDetected: Date;
  metadata: { contextCount: number; avgPriority: number };
}
export interface BehaviorInsight {
  id: string;
  type: 'behavioral';
  description: string;
  confidence: number;
  actionable?: boolean;
}
export interface Recommendation {
  id: string;
  type: 'content';
  title: string;
  description: string;
  priority: number;
  metadata: { insightId: string };
}
export interface ContextValidation {
  isValid: boolean;
  errors: string[];
  warnings: string[];
}

export function findPatterns(
  contexts: ReadonlyArray<{ contextType: string; priority?: number | null }>,
): ContextPattern[] {
  const priorities = new Map<string, number[]>();
  for (const { contextType, priority } of contexts) {
    priorities.set(contextType, [...(priorities.get(contextType) ?? []), priority ?? 0]);
  }
  const lastDetected = new Date();
  return [...priorities]
    .filter(([, found]) => found.length >= PATTERN_DETECTION_MIN_FREQUENCY)
    .map(([type, found]) => ({
      id: `pattern-${type}-${lastDetected.getTime()}`,
      type,
      pattern: `Frequent ${type} context usage`,
      frequency: found.length,
      confidence: Math.min(found.length / CERTAIN_FREQUENCY, 1),
      lastDetected,
      metadata: {
        contextCount: found.length,
        avgPriority: found.reduce((sum, priority) => sum + priority, 0) / found.length,
      },
    }));
}

export const toInsight = ({ id, pattern, frequency, confidence }: ContextPattern): BehaviorInsight => ({
  id: `insight-${id}`,
  type: 'behavioral',
  description: `Detected ${pattern} with ${frequency} occurrences`,
  confidence,
});

export const recommend = (insights: readonly BehaviorInsight[]): Recommendation[] =>
  insights
    .filter(({ confidence }) => confidence > WORTH_A_RECOMMENDATION)
    .map(({ id, description }) => ({
      id: `rec-${id}`,
      type: 'content',
      title: 'Personalized Content',
      description: `Based on your behavior patterns: ${description}`,
      priority: ContextPriority.MEDIUM,
      metadata: { insightId: id },
    }));

type Rule = readonly [test: (data: PlainObject) => boolean, message: string];

const hasList = (field: string) => (data: PlainObject) => Array.isArray(data[field]);
const hasObject = (field: string) => (data: PlainObject) => typeof data[field] === 'object' && data[field] !== null;

/** The other types take any data. */
const RULES: ReadonlyMap<string, readonly Rule[]> = new Map([
  [
    ContextType.CATEGORY,
    [
      [hasList('preferences'), 'Category context must have preferences array'],
      [hasObject('affinityScores'), 'Category context must have affinityScores object'],
    ],
  ],
  [ContextType.MERCHANT, [[hasList('favoriteStores'), 'Merchant context must have favoriteStores array']]],
  [ContextType.BRAND, [[hasObject('brandAffinities'), 'Brand context must have brandAffinities object']]],
  [ContextType.GENERAL, [[hasList('interests'), 'General context must have interests array']]],
]);

/** Fails for data that cannot be checked. */
export function validateData(contextType: string, data: unknown): ContextValidation {
  const errors: string[] = [];
  if (data === null || data === undefined) errors.push('Context data must be a valid object');
  else {
    for (const [test, message] of RULES.get(contextType) ?? []) {
      if (!isObject(data)) throw new TypeError(`The data of a ${contextType} context is no object`);
      if (!test(data)) errors.push(message);
    }
  }
  return { isValid: errors.length === 0, errors, warnings: [] };
}
