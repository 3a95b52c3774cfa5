import { useMemo } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { isObject } from '@/core/util/objects';
import type { Message } from '@/data/records/message';
import type { Stored } from '@/platform/database/types';
import { useRealmQuery } from './live';

type DiscoverMessage = Stored<Message>;
const KINDS = ['system', 'category'] as const;
type TopicKind = (typeof KINDS)[number];

const IN_FEED = 'kind == "discover" && (_disliked == null || _disliked == false) && deletedAt == null';

/** A tag and the list that it stands in; every type but "system" means the categories. */
interface DiscoverTopic {
  type: string;
  tag: string;
}
interface DiscoverTopicCounts extends Record<TopicKind, Record<string, number>> {
  /** Names in the app's language, of tags of both kinds. */
  tagLocalizedNames: Record<string, string>;
}

function relevanceOf({ personalize }: DiscoverMessage): number {
  return isObject(personalize) && typeof personalize.relevanceScore === 'number' ? personalize.relevanceScore : 0;
}

function isActive({ activeTime, purgeTime }: DiscoverMessage, now: Date): boolean {
  return !(activeTime && activeTime > now) && !(purgeTime && purgeTime < now);
}

const tagsOf = ({ tags }: DiscoverMessage, kind: TopicKind): string[] =>
  (tags?.[kind] ?? []).filter((tag) => tag !== null);

/** The message's own names of its tags in the language. */
function tagNamesOf({ globalize }: DiscoverMessage, language: string): Record<string, unknown> {
  try {
    const stored: unknown = globalize?.t;
    const texts: unknown = typeof stored === 'string' ? JSON.parse(stored) : stored;
    if (!isObject(texts)) return {};
    const translated = Object.entries(texts).find(([name]) => name.toLowerCase() === language)?.[1];
    return isObject(translated) && isObject(translated.tags) ? translated.tags : {};
  } catch {
    return {};
  }
}

/** The feed, most relevant first; equally relevant messages newest first. */
export function useAllDiscoverMessages(): DiscoverMessage[] {
  const messages = useRealmQuery<Message>('Message', (all) => all.filtered(IN_FEED).sorted('createdAt', true));
  return useMemo(
    () =>
      messages
        .map((message) => ({ message, relevance: relevanceOf(message) }))
        .sort((one, other) => other.relevance - one.relevance)
        .map(({ message }) => message),
    [messages],
  );
}

/** How many active messages each tag has, in the order in which the list first names them. */
export function useDiscoverTopicCounts(messages: readonly DiscoverMessage[]): DiscoverTopicCounts {
  const { currentLanguage } = useTranslation();
  return useMemo(() => {
    const counts: DiscoverTopicCounts = { system: {}, category: {}, tagLocalizedNames: {} };
    const language = currentLanguage.toLowerCase();
    const now = new Date();
    for (const message of messages) {
      if (!isActive(message, now)) continue;
      const names = tagNamesOf(message, language);
      for (const kind of KINDS) {
        const ofKind = names[kind];
        for (const tag of tagsOf(message, kind)) {
          counts[kind][tag] = (counts[kind][tag] ?? 0) + 1;
          const name = isObject(ofKind) ? ofKind[tag] : undefined;
          if (typeof name === 'string' && name && name !== tag) counts.tagLocalizedNames[tag] ??= name;
        }
      }
    }
    return counts;
  }, [messages, currentLanguage]);
}

/** Active messages, with a topic only those that carry its tag. */
export function useFilteredDiscoverMessages(
  messages: readonly DiscoverMessage[],
  topic?: DiscoverTopic | null,
): DiscoverMessage[] {
  const { type, tag } = topic ?? {};
  return useMemo(() => {
    const now = new Date();
    const kind = type === 'system' ? 'system' : 'category';
    return messages.filter(
      (message) => isActive(message, now) && (tag === undefined || tagsOf(message, kind).includes(tag)),
    );
  }, [messages, type, tag]);
}

/** Whether there is a feed at all: without one the card library takes its tab. */
export function useDiscoverMessages(): boolean {
  return useRealmQuery<Message>('Message', (all) => all.filtered(IN_FEED)).length > 0;
}
