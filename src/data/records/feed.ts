/** Which messages are in the Discover feed, in which order, and how they are sorted into topics. */
import { isOn } from '@/core/time/period';
import { getField, parseJson } from '@/core/util/objects';
import type { Stored } from '@/platform/database/types';
import { type Message, MessageKind } from './message';

export const IN_FEED = `kind == "${MessageKind.DISCOVER}" && (_disliked == null || _disliked == false) && deletedAt == null`;

/** Those whose time has come and isn't over; only they are listed and counted. */
export const currentOnes = <Item extends Message>(messages: Iterable<Item>, now = Date.now()): Item[] =>
  [...messages].filter(({ activeTime, purgeTime }) => isOn({ startTime: activeTime, endTime: purgeTime }, now));

/** A message can stand in both kinds of topics. */
export const TOPIC_KINDS = ['system', 'category'] as const;
export type TopicKind = (typeof TOPIC_KINDS)[number];

const relevanceOf = (message: Message): number =>
  getField(parseJson(String(Reflect.get(message, '_personalize') ?? '')), 'relevanceScore', 'number') ?? 0;

/** Equally relevant messages stay in their order. */
export const mostRelevantFirst = (messages: Iterable<Stored<Message>>): Stored<Message>[] =>
  Array.from(messages, (message) => ({ message, relevance: relevanceOf(message) }))
    .sort((one, other) => other.relevance - one.relevance)
    .map(({ message }) => message);

export const topicsOf = ({ tags }: Message, kind: TopicKind): string[] =>
  (tags?.[kind] ?? []).flatMap((tag) => tag || []);

/** How many messages each topic has, in the order in which the list first names them. */
export function countTopics(messages: Iterable<Message>, kind: TopicKind): ReadonlyMap<string, number> {
  const counts = new Map<string, number>();
  for (const message of messages)
    for (const topic of topicsOf(message, kind)) counts.set(topic, (counts.get(topic) ?? 0) + 1);
  return counts;
}
