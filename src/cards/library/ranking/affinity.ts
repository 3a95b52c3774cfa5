/** How well a card master suits a person: its popularity, and what the person cares for. */
import type { CatalogueEntry } from '@/cards/search/catalogue';
import type { Affinities } from '@/settings/installation/context';

export interface DiscoverCategory {
  readonly key: string;
  /** In the language of the app. */
  readonly title: string;
  /** As card masters carry them. */
  readonly tags: readonly string[];
}

export interface Taste {
  readonly brandAffinities: Affinities;
  readonly categoryAffinities: Affinities;
}

const DEFAULT_POPULARITY = 50;
const WEIGHT = 15;
/** Caring more than this counts no more. */
const FULL_AFFINITY = 5;

const share = (affinity: number): number => Math.min(1, Math.max(0, affinity / FULL_AFFINITY));

const normalize = (tag: string): string => tag.trim().toLowerCase();

/** A tag of two categories belongs to the later one. */
const keysByTag = (categories: readonly DiscoverCategory[]): ReadonlyMap<string, string> =>
  new Map(categories.flatMap(({ key, tags }) => tags.map((tag) => [normalize(tag), key] as const)));

export function createScorer(
  { brandAffinities, categoryAffinities }: Taste,
  categories: readonly DiscoverCategory[],
): (entry: CatalogueEntry) => number {
  const keys = keysByTag(categories);
  return ({ popularity, brandKey, categories: tags }) => {
    const ofTags = tags.map((tag) => categoryAffinities[keys.get(normalize(tag)) ?? ''] ?? 0);
    const liked = share(brandAffinities[brandKey] ?? 0) + share(Math.max(0, ...ofTags));
    return (popularity ?? DEFAULT_POPULARITY) + WEIGHT * liked;
  };
}
