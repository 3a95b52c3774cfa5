import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import { createDiscoverService, type DiscoverMessages } from './discoverService';
import { TopicAffinityTracker } from './topicAffinity';
import { deriveUnifiedTopics } from './topics';

const DAY = 86_400_000;
const none = new Map<string, number>();
const tracker = new TopicAffinityTracker();

beforeEach(() => {
  openStore(MMKV_INSTANCE_IDS.DISCOVER).clearAll();
  jest.useFakeTimers({ now: 100 * DAY });
});
afterEach(() => jest.useRealTimers());

describe('interest in topics', () => {
  const view = (topicId: string, times = 1) => {
    for (let time = 0; time < times; time += 1) tracker.trackView(topicId);
  };
  const scoreAfter = (days: number) => {
    jest.advanceTimersByTime(days * DAY);
    return tracker.getAffinityScores().get('food');
  };

  it.each([
    { views: 10, days: 0, score: 1 },
    { views: 1, days: 15, score: 0.5 },
    { views: 4, days: 15, score: 1 },
    { views: 10, days: 31, score: 0 },
  ])('is $score for $views views $days days ago', ({ views, days, score }) => {
    view('food', views);
    expect(scoreAfter(days)).toBeCloseTo(score);
  });

  it('is shared by trackers, and forgets the oldest view', () => {
    view('first');
    for (let index = 0; index < 50; index += 1) {
      view('food');
      new TopicAffinityTracker().trackView('sport');
    }
    const interactions = tracker.getInteractions();
    expect(interactions).toHaveLength(100);
    expect(interactions[0]?.topicId).toBe('food');
  });

  it('starts anew from an unreadable list', () => {
    openStore(MMKV_INSTANCE_IDS.DISCOVER).set('discover.topic_interactions', '{oops');
    expect(tracker.getAffinityScores().size).toBe(0);
    view('food');
    expect(tracker.getInteractions()).toHaveLength(1);
  });
});

describe('topics', () => {
  beforeAll(() => globalI18nManager.init());

  it.each([
    { type: 'system', id: 'for_you', count: 1, affinity: 0, rank: 100.6, name: 'For You' },
    { type: 'system', id: 'summer_sale', count: 1, affinity: 0, rank: 10.6, name: 'Summer Sale' },
    { type: 'category', id: 'food', count: 1000, affinity: 1, rank: 15, name: 'Food' },
  ])('rank $id at $rank', ({ type, id, count, affinity, rank, name }) => {
    const counts = new Map([[id, count]]);
    const scores = new Map([[id, affinity]]);
    const [topic] = deriveUnifiedTopics(type === 'system' ? counts : none, type === 'system' ? none : counts, scores);
    expect(topic).toMatchObject({ id, type, displayName: name });
    expect(topic?.rank).toBeCloseTo(rank, 1);
  });

  it('are the fifteen best, system tags first among equals, under their given names', () => {
    const counts = new Map(Array.from({ length: 20 }, (_, index) => [`t${index}`, 1]));
    const names = new Map([['for_you', 'Für dich']]);
    const topics = deriveUnifiedTopics(new Map([['for_you', 1]]), counts, none, names);
    expect(topics).toHaveLength(15);
    expect(topics.slice(0, 3).map(({ displayName }) => displayName)).toEqual(['Für dich', 'T0', 'T1']);
  });
});

describe('the service', () => {
  let asked: string[];
  const answer =
    <T>(name: string, value: T) =>
    async (argument?: unknown) => {
      asked.push(argument === undefined ? name : `${name} ${JSON.stringify(argument)}`);
      return value;
    };
  const messages: DiscoverMessages = {
    getDiscoverSystemTagCounts: async () => Promise.reject(new Error('database closed')),
    getDiscoverTopicCounts: answer('counts', new Map([['food', 2]])),
    findDiscoverBySystemTag: answer('tag', []),
    findDiscoverByCategory: answer('category', []),
    findDiscoverMessages: answer('all', []),
    clearTopicCountCache: () => undefined,
  };
  const create = () => createDiscoverService(messages, tracker, globalEventEmitter);
  beforeEach(() => {
    asked = [];
  });

  it('asks for topics again after five minutes or a refresh, and lives with a failed count', async () => {
    const service = create();
    const topics = await service.getTopics();
    expect(topics.map(({ id }) => id)).toEqual(['food']);
    jest.advanceTimersByTime(299_999);
    expect(await service.getTopics()).toBe(topics);
    jest.advanceTimersByTime(1);
    await service.getTopics();
    service.clearCache();
    await service.getTopics();
    expect(asked).toEqual(['counts', 'counts', 'counts']);
  });

  it('finds messages by tag, by category for any other kind, and all by relevance', async () => {
    const service = create();
    await service.getMessagesForTopic('trending', 'system');
    await service.getMessagesForTopic('food', 'other');
    await service.getAllMessages();
    expect(asked).toEqual(['tag "trending"', 'category "food"', 'all {"limit":50,"sortBy":"relevanceScore"}']);
  });

  it.each([
    { why: 'its sync ended', models: ['DiscoverMessage'], isDone: true },
    { why: 'another sync ended', models: ['Card'], isDone: false },
  ])('has refreshed: $isDone when $why, and always when the time is up', async ({ models, isDone }) => {
    const requested = jest.fn();
    const stop = globalEventEmitter.on(Events.SYNC_MODEL_REQUESTED, requested);
    const done = jest.fn();
    const refreshed = create().refresh().then(done);
    expect(requested).toHaveBeenCalledWith({ models: 'DiscoverMessage' });
    stop();
    globalEventEmitter.emit(Events.SYNC_MODEL_COMPLETED, { models, success: false });
    await Promise.resolve();
    expect(done).toHaveBeenCalledTimes(isDone ? 1 : 0);
    jest.advanceTimersByTime(30_000);
    await refreshed;
    expect(done).toHaveBeenCalledTimes(1);
  });
});
