import { type CardMasterThumbnail, type CatalogueEntry, isOfferedIn } from '@/cards/search/catalogue';
import type { DiscoverCategory } from './affinity';

export interface CategoryCards {
  readonly results: readonly CardMasterThumbnail[];
  /** Of all cards of the category, also those that are shown elsewhere. */
  readonly count: number;
}

const ROW_SIZE = 20;

const isInCategory = ({ categories }: CatalogueEntry, tags: readonly string[]): boolean =>
  categories.some((category) => tags.includes(category));

/** `catalogue`: the most popular first. */
export function getCategoryCards(
  catalogue: readonly CatalogueEntry[],
  { tags }: Pick<DiscoverCategory, 'tags'>,
  regions: readonly string[],
  excludedIds: ReadonlySet<string> = new Set(),
  limit = ROW_SIZE,
): CategoryCards {
  const matching = catalogue.filter(
    (entry) => entry.isShown && isInCategory(entry, tags) && isOfferedIn(entry, regions),
  );
  const results = matching.flatMap(({ thumbnail }) => (excludedIds.has(thumbnail.id) ? [] : thumbnail));
  return { results: results.slice(0, limit), count: matching.length };
}
