/** The messages of the chosen topic. As soon as there is a topic, one is chosen. */
import { useMemo, useState } from 'react';
import { useAllDiscoverMessages, useDiscoverTopicCounts, useFilteredDiscoverMessages } from '@/data/hooks/discover';
import { TopicAffinityTracker } from '@/settings/discover/topicAffinity';
import { type DiscoverTopic, deriveUnifiedTopics } from '@/settings/discover/topics';

/** A system tag and a category can have the same id. */
export const topicKey = ({ type, id }: Pick<DiscoverTopic, 'type' | 'id'>): string => `${type}/${id}`;

const mapOf = <Value>(table: Readonly<Record<string, Value>>) => new Map(Object.entries(table));

export function useFeed() {
  const [tracker] = useState(() => new TopicAffinityTracker());
  const all = useAllDiscoverMessages();
  const counts = useDiscoverTopicCounts(all);
  // A tap changes what the person is interested in, and must not move the topics under their finger.
  const topics = useMemo(
    () =>
      deriveUnifiedTopics(
        mapOf(counts.system),
        mapOf(counts.category),
        tracker.getAffinityScores(),
        mapOf(counts.tagLocalizedNames),
      ),
    [counts, tracker],
  );
  const [chosen, setChosen] = useState<string | null>(null);
  const topic = topics.find((candidate) => topicKey(candidate) === chosen) ?? topics[0] ?? null;
  const messages = useFilteredDiscoverMessages(all, topic && { type: topic.type, tag: topic.id });

  const choose = (next: DiscoverTopic) => {
    setChosen(topicKey(next));
    tracker.trackView(next.id);
  };
  return { messages, topics, topic, choose, hasMessages: all.length > 0 };
}
