/** Which topics the Discover tab offers, best first. */
import type { TranslationKey } from '@/core/i18n/tables/en/table';
import { translate } from '@/core/i18n/translate';
import { formatSnakeKebabToTitle } from '@/core/util/text';

export interface DiscoverTopic {
  /** A system tag or a category of the messages. */
  id: string;
  displayName: string;
  type: 'system' | 'category';
  /** How many messages belong to it. */
  count: number;
  /** The person's own interest, 0 to 1. */
  affinity: number;
  rank: number;
}

type Counts = ReadonlyMap<string, number>;

/** Editorial sections of every market. They stand above whatever else there is. */
const SYSTEM_TAGS: ReadonlyMap<string, { name: TranslationKey; priority: number }> = new Map([
  ['for_you', { name: 'discover.topic.forYou', priority: 100 }],
  ['new_this_week', { name: 'discover.topic.newThisWeek', priority: 90 }],
  ['near_you', { name: 'discover.topic.nearYou', priority: 80 }],
  ['your_brands', { name: 'discover.topic.yourBrands', priority: 70 }],
  ['ending_soon', { name: 'discover.topic.endingSoon', priority: 60 }],
  ['trending', { name: 'discover.topic.trending', priority: 50 }],
]);
const OTHER_SYSTEM_TAG_PRIORITY = 10;
const AFFINITY_WEIGHT = 10;
const MAX_COUNT_SHARE = 5;
const MAX_TOPICS = 15;

/** Topics of equal rank keep the order of the counts, system tags first. */
export function deriveUnifiedTopics(
  systemTagCounts: Counts,
  categoryCounts: Counts,
  affinityScores: Counts,
  displayNames: ReadonlyMap<string, string> = new Map(),
): DiscoverTopic[] {
  const topicsOf = (counts: Counts, type: DiscoverTopic['type']): DiscoverTopic[] =>
    [...counts].map(([id, count]) => {
      const known = type === 'system' ? SYSTEM_TAGS.get(id) : undefined;
      const base = type === 'system' ? (known?.priority ?? OTHER_SYSTEM_TAG_PRIORITY) : 0;
      const affinity = affinityScores.get(id) ?? 0;
      const countShare = Math.min(MAX_COUNT_SHARE, 2 * Math.log10(count + 1));
      return {
        id,
        displayName: displayNames.get(id) ?? (known ? translate(known.name) : formatSnakeKebabToTitle(id)),
        type,
        count,
        affinity,
        rank: base + AFFINITY_WEIGHT * affinity + countShare,
      };
    });
  return [...topicsOf(systemTagCounts, 'system'), ...topicsOf(categoryCounts, 'category')]
    .sort((one, other) => other.rank - one.rank)
    .slice(0, MAX_TOPICS);
}
