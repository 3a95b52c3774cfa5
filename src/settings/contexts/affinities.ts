/** Adds up how much a person cares for categories and brands, from the cards that they hold. */
import { isObject, listOf, type PlainObject } from '@/core/util/objects';
import type { BrandContextData, CategoryContextData } from './vocabulary';

/** Category key by tag in lower case. */
export type CategoryTags = ReadonlyMap<string, string>;
export interface BrandGain {
  score: number;
  interactions: number;
}

const numberOf = (value: unknown): number => (typeof value === 'number' ? value : 0);

/** By what they are for. */
export function scoresOf(value: unknown): Record<string, number> {
  return isObject(value) ? Object.fromEntries(Object.entries(value).map(([key, score]) => [key, numberOf(score)])) : {};
}

function added(value: unknown, gains: Iterable<readonly [key: string, gain: number]>): Record<string, number> {
  const scores = scoresOf(value);
  for (const [key, gain] of gains) scores[key] = (scores[key] ?? 0) + gain;
  return scores;
}

/** From the categories of the discover settings. A later one takes a tag over from an earlier one. */
export function readCategoryTags(categories: unknown): CategoryTags {
  const keys = new Map<string, string>();
  for (const category of listOf(categories)) {
    if (!isObject(category) || typeof category.key !== 'string' || !Array.isArray(category.tags)) continue;
    for (const tag of [...category.tags, category.key]) keys.set(String(tag).toLowerCase(), category.key);
  }
  return keys;
}

export function categoriesOf(known: CategoryTags, tags: Iterable<string | null>): Set<string> {
  return new Set([...tags].flatMap((tag) => known.get(String(tag).toLowerCase()) ?? []));
}

export function addCategories(
  existing: PlainObject,
  gains: ReadonlyMap<string, number>,
  frequency: number,
): CategoryContextData {
  return {
    affinityScores: added(existing.affinityScores, gains),
    preferences: listOf(existing.preferences),
    lastInteraction: new Date(),
    frequency: numberOf(existing.frequency) + frequency,
  };
}

export function addBrands(existing: PlainObject, gains: ReadonlyMap<string, BrandGain>): BrandContextData {
  const known = listOf(existing.brandPreferences).map(String);
  const each = (read: (gain: BrandGain) => number) => [...gains].map(([key, gain]) => [key, read(gain)] as const);
  return {
    brandAffinities: added(
      existing.brandAffinities,
      each(({ score }) => score),
    ),
    brandInteractions: added(
      existing.brandInteractions,
      each(({ interactions }) => interactions),
    ),
    brandPreferences: [...new Set([...known, ...gains.keys()])],
    lastBrandInteraction: new Date(),
    metadata: existing.metadata,
  };
}
