/** The Discover tab's messages by topic. The messages themselves belong to their repository. */
import { type EventBus, emitSystemEvent } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { Message } from '@/data/records/message';
import type { Stored } from '@/platform/database/types';
import type { TopicAffinityTracker } from './topicAffinity';
import { type DiscoverTopic, deriveUnifiedTopics } from './topics';

export const DISCOVER_CONSTANTS = {
  DEFAULT_TOPIC_LIMIT: 50,
  DEFAULT_SECTION_LIMIT: 10,
  MAX_PREVIEW_ITEMS: 3,
} as const;

type Counts = ReadonlyMap<string, number>;
type Messages = Array<Stored<Message>>;

/** What the message repository answers about messages of the kind "discover". */
export interface DiscoverMessages {
  getDiscoverSystemTagCounts(): Promise<Counts>;
  getDiscoverTopicCounts(): Promise<Counts>;
  findDiscoverBySystemTag(tag: string): Promise<Messages>;
  findDiscoverByCategory(category: string): Promise<Messages>;
  findDiscoverMessages(options: { limit: number; sortBy: 'relevanceScore' }): Promise<Messages>;
  clearTopicCountCache(): void;
}

const MODEL = 'DiscoverMessage';
const TOPICS_TTL_MS = 300_000;
/** A request for a sync may be refused or dropped without a word. */
const REFRESH_TIMEOUT_MS = 30_000;

const noCounts = (): Counts => new Map();

export class DiscoverService {
  private cached: { topics: DiscoverTopic[]; at: number } | null = null;

  constructor(
    private readonly messages: DiscoverMessages,
    private readonly affinityTracker: TopicAffinityTracker,
    private readonly eventEmitter: EventBus,
  ) {}

  async getTopics(): Promise<DiscoverTopic[]> {
    if (this.cached && Date.now() - this.cached.at < TOPICS_TTL_MS) return this.cached.topics;
    const [systemTagCounts, categoryCounts] = await Promise.all([
      this.messages.getDiscoverSystemTagCounts().catch(noCounts),
      this.messages.getDiscoverTopicCounts().catch(noCounts),
    ]);
    const topics = deriveUnifiedTopics(systemTagCounts, categoryCounts, this.affinityTracker.getAffinityScores());
    this.cached = { topics, at: Date.now() };
    return topics;
  }

  getMessagesForTopic(topicId: string, type: string): Promise<Messages> {
    return type === 'system'
      ? this.messages.findDiscoverBySystemTag(topicId)
      : this.messages.findDiscoverByCategory(topicId);
  }

  getAllMessages(limit: number = DISCOVER_CONSTANTS.DEFAULT_TOPIC_LIMIT): Promise<Messages> {
    return this.messages.findDiscoverMessages({ limit, sortBy: 'relevanceScore' });
  }

  /** Settles with the next sync of the messages, successful or not, at the latest when its time is up. */
  refresh(): Promise<void> {
    this.clearCache();
    this.messages.clearTopicCountCache();
    return new Promise((resolve) => {
      const finish = (): void => {
        clearTimeout(timer);
        stopListening();
        // Topics counted while the sync ran would hide what it brought.
        this.clearCache();
        resolve();
      };
      const timer = setTimeout(finish, REFRESH_TIMEOUT_MS);
      const stopListening = this.eventEmitter.on(
        Events.SYNC_MODEL_COMPLETED,
        ({ models }) => {
          if (models.includes(MODEL)) finish();
        },
        'DiscoverService',
      );
      // Last: an engine that is offline answers at once.
      emitSystemEvent(Events.SYNC_MODEL_REQUESTED, { models: MODEL });
    });
  }

  clearCache(): void {
    this.cached = null;
  }
}

export const createDiscoverService = (
  messageRepository: DiscoverMessages,
  affinityTracker: TopicAffinityTracker,
  eventEmitter: EventBus,
): DiscoverService => new DiscoverService(messageRepository, affinityTracker, eventEmitter);

declare module '@/core/services' {
  interface PartyServices {
    discoverService: DiscoverService;
  }
}
