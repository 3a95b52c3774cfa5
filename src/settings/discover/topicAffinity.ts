import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { isObject, parseJson } from '@/core/util/objects';

interface TopicInteraction {
  topicId: string;
  /** Milliseconds since 1970. */
  timestamp: number;
}

const KEY = 'discover.topic_interactions';
const MAX_INTERACTIONS = 100;
/** A view loses its weight evenly over this time. */
const MEMORY_MS = 30 * 24 * 60 * 60 * 1000;

const isInteraction = (value: unknown): value is TopicInteraction =>
  isObject(value) && typeof value.topicId === 'string' && typeof value.timestamp === 'number';

/**
 * Learns from the topics that the person opens. Several trackers share one stored list; each
 * reads, changes and writes it in one go, so none loses another's views.
 */
export class TopicAffinityTracker {
  private readonly store = openStore(MMKV_INSTANCE_IDS.DISCOVER);

  trackView(topicId: string): void {
    const interactions = [...this.getInteractions(), { topicId, timestamp: Date.now() }];
    this.store.set(KEY, JSON.stringify(interactions.slice(-MAX_INTERACTIONS)));
  }

  /** 0 to 1 a topic. Few or old views leave all of them low. */
  getAffinityScores(): Map<string, number> {
    const now = Date.now();
    const sums = new Map<string, number>();
    for (const { topicId, timestamp } of this.getInteractions()) {
      const weight = Math.max(0, 1 - (now - timestamp) / MEMORY_MS);
      sums.set(topicId, (sums.get(topicId) ?? 0) + weight);
    }
    const highest = Math.max(1, ...sums.values());
    return new Map([...sums].map(([topicId, sum]) => [topicId, sum / highest]));
  }

  /** Oldest first. */
  getInteractions(): TopicInteraction[] {
    const stored = parseJson(this.store.getString(KEY));
    return Array.isArray(stored) ? stored.filter(isInteraction) : [];
  }
}
