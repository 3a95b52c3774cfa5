import { useMemo } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { isObject } from '@/core/util/objects';
import {
  countTopics,
  currentOnes,
  IN_FEED,
  mostRelevantFirst,
  TOPIC_KINDS,
  type TopicKind,
  topicsOf,
} from '@/data/records/feed';
import type { Message } from '@/data/records/message';
import type { Stored } from '@/platform/database/types';
import { useRealmQuery, useRecordTime } from './live';

type DiscoverMessage = Stored<Message>;

/** A topic and the kind that it is of; every type but "system" means the categories. */
interface DiscoverTopic {
  type: string;
  tag: string;
}
interface DiscoverTopicCounts extends Record<TopicKind, Record<string, number>> {
  /** Names in the app's language, of tags of both kinds. */
  tagLocalizedNames: Record<string, string>;
}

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
  return useMemo(() => mostRelevantFirst(messages), [messages]);
}

/** Those whose time has come and isn't over, also when that changes while people look at them. */
function useCurrentOnes(messages: Iterable<DiscoverMessage>): DiscoverMessage[] {
  const now = useRecordTime().getTime();
  return useMemo(() => currentOnes(messages, now), [messages, now]);
}

/** How many active messages each tag has, in the order in which the list first names them. */
export function useDiscoverTopicCounts(messages: readonly DiscoverMessage[]): DiscoverTopicCounts {
  const { currentLanguage } = useTranslation();
  const current = useCurrentOnes(messages);
  return useMemo(() => {
    const [system, category] = TOPIC_KINDS.map((kind) => Object.fromEntries(countTopics(current, kind)));
    const tagLocalizedNames: Record<string, string> = {};
    const language = currentLanguage.toLowerCase();
    for (const message of current) {
      const names = tagNamesOf(message, language);
      for (const kind of TOPIC_KINDS) {
        const ofKind = names[kind];
        for (const topic of topicsOf(message, kind)) {
          const name = isObject(ofKind) ? ofKind[topic] : undefined;
          if (typeof name === 'string' && name && name !== topic) tagLocalizedNames[topic] ??= name;
        }
      }
    }
    return { system: system ?? {}, category: category ?? {}, tagLocalizedNames };
  }, [current, currentLanguage]);
}

/** Active messages, with a topic only those that carry its tag. */
export function useFilteredDiscoverMessages(
  messages: readonly DiscoverMessage[],
  topic?: DiscoverTopic | null,
): DiscoverMessage[] {
  const { type, tag } = topic ?? {};
  const current = useCurrentOnes(messages);
  return useMemo(() => {
    const kind = type === 'system' ? 'system' : 'category';
    return tag === undefined ? current : current.filter((message) => topicsOf(message, kind).includes(tag));
  }, [current, type, tag]);
}

/** Whether there is anything to read in the feed: without that the card library takes its tab. */
export function useDiscoverMessages(): boolean {
  return useCurrentOnes(useRealmQuery<Message>('Message', (all) => all.filtered(IN_FEED))).length > 0;
}
