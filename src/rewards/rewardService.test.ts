import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { objectsIn } from '@/core/util/objects';
import { RewardModel } from '@/data/records/rewards/reward';
import { isRewardUnreadForBadge } from '@/data/records/rewards/rewardQuery';
import { standIns } from '@/platform/standIns';
import { DeferredOperationsService as queue } from '@/remote/deferred/queue';
import { masterId } from '../../tools/backend/world/cardMasters';
import { worldId } from '../../tools/backend/world/ids';
import { cardId, personId } from '../../tools/backend/world/people';
import { startTestRewards, type TestRewards } from './testing/rewards';

let app: TestRewards;
beforeEach(async () => {
  app = await startTestRewards('lina');
});

const CARD = cardId('lina', 'morrowbean');
const teapot = [masterId('morrowbean'), CARD, worldId('rewardmaster', 'roasts')] as const;

it('tells of all new stamps of a level at once, also of the one that fills it', async () => {
  const news: object[] = [];
  await app.till({ till: 'stamp', name: 'Autumn roasts', count: 5 });
  for (let next = await app.rewards.nextEngage(); next; next = await app.rewards.nextEngage()) {
    const { title, message, notifyIds, levelIndex, ids } = await app.rewards.prepareEngage(next);
    news.push({ title, message, levelIndex });
    for (const stamps of notifyIds) await app.rewards.notifyStamps(ids[0] ?? '', stamps, true);
  }
  expect(news).toHaveLength(2);
  expect(news).toEqual(
    expect.arrayContaining([
      { title: 'You got a new stamp', message: 'Eight cups', levelIndex: 0 },
      { title: 'You got 5 new stamps', message: 'Autumn roasts', levelIndex: 0 },
    ]),
  );
  // The server sends its rows again with each change; what the phone has told stays told.
  await app.till({ till: 'stamp', name: 'Eight cups' });
  expect(await app.rewards.nextEngage(CARD)).toMatchObject({ data: { ids: [app.reward('Eight cups').id] } });
  expect(await app.rewards.nextEngage('another card')).toBeUndefined();
});

it('says which stamp cards a bag fills, and how far each has come', async () => {
  const heard: unknown[] = [];
  const release = bus.on<string>(Events.REWARD_QUALIFIED, (news) => heard.push(news));
  const bag = { totalPrice: 30, currency: { code: 'SGD' }, items: [] };
  const entries = await app.rewards.qualifyRewardsForBag(CARD, bag);
  release();
  const earned = entries.filter(({ qualified }) => qualified);
  expect(earned.length).toBeGreaterThan(0);
  expect(heard).toMatchObject([{ cardId: CARD, qualifiedCount: earned.length, totalRewards: entries.length }]);
  expect(await app.rewards.getRewardProgress(CARD)).toContainEqual(
    expect.objectContaining({ rewardId: app.reward('Eight cups').id, currentLevel: 1, progressPercentage: 87.5 }),
  );
  expect(await app.rewards.validateRewardRedemption(CARD, 'gone', bag)).toMatchObject({ valid: false });
});

it('passes over stamps that are nowhere on their card', async () => {
  const stamps = (id: string, level: number) => ({ id, type: 'issue', quantity: 1, level, createdAt: new Date() });
  const hold = (...transactions: object[]) =>
    app.database.write(() => RewardModel.mark(app.reward('Eight cups'), { transactions }));
  hold(stamps('lost', 9));
  expect(await app.rewards.nextEngage()).toBeUndefined();
  hold(stamps('lost', 9), stamps('placed', 2));
  const next = await app.rewards.nextEngage();
  expect(next && (await app.rewards.prepareEngage(next))).toMatchObject({ notifyIds: ['placed'], levelIndex: 1 });
});

it('tells of no stamp that the person has seen on its card, also when the till is ahead of the phone', async () => {
  const isUnread = () => isRewardUnreadForBadge(app.reward('Eight cups'));
  const { id } = app.reward('Eight cups');
  const { records } = app.backend;
  const sent = objectsIn(records.find('reward', id)?.row.transactions);
  const createdAt = new Date(Date.now() + 60_000).toISOString();
  const ahead = sent.map((stamps) => (stamps.notifiedAt ? stamps : { ...stamps, createdAt }));
  records.put({ id, _model: 'reward', transactions: ahead }, personId('lina'));
  await app.sync();
  expect(isUnread()).toBe(true);
  await app.rewards.markAsViewed(id);
  expect([isUnread(), await app.rewards.nextEngage()]).toEqual([false, undefined]);
  await until(() => app.backend.received('Reward.notifiedStamps').length === 1);
  await app.sync();
  expect(isUnread()).toBe(false);
});

it('lets nobody wait for the server to learn what the person has seen, and tells it later', async () => {
  const next = await app.rewards.nextEngage();
  if (!next) throw new Error('No news');
  const { ids, notifyIds } = await app.rewards.prepareEngage(next);
  const [stamps = ''] = notifyIds;
  standIns.goOffline();
  await app.rewards.notifyStamps(ids[0] ?? '', stamps, true);
  expect(await app.rewards.nextEngage()).toBeUndefined();
  expect(queue.getPendingCount()).toBe(1);
  standIns.goOnline();
  await until(() => queue.getPendingCount() === 0);
  expect(app.backend.received('Reward.notifiedStamps').at(-1)?.fields).toMatchObject({
    transactionId: stamps,
    view: true,
  });
});

it('asks for a stamp card once, however often somebody taps and the answer gets lost', async () => {
  const held = () => app.backend.records.all('reward').filter(({ row }) => row.masterId === teapot[2]).length;
  const before = held();
  app.backend.faults.add({ call: 'Reward.request', times: 1, fault: { kind: 'drop', when: 'after' } });
  const heard: unknown[] = [];
  const stop = bus.on(Events.ACTION_REWARD_REQUEST_COMPLETED, (data) => heard.push(data));
  const [one, other] = await Promise.all([app.rewards.requestReward(...teapot), app.rewards.requestReward(...teapot)]);
  stop();
  expect([held() - before, one.length, heard.length]).toEqual([1, 1, 1]);
  expect(other).toEqual(one);
  await app.rewards.requestReward(...teapot, 2);
  expect(held() - before).toBe(3);
  await expect(app.rewards.requestReward(...teapot, 11)).rejects.toThrow('Quantity must be between 1 and 10');
});

it('lets stamp cards begin without a network, and removes what has served its time', async () => {
  const past = new Date(Date.now() - 1000);
  const usual = { masterId: 'm', personId: 'p', cardId: CARD };
  app.database.write(() => {
    RewardModel.create(app.database, { ...usual, id: 'begins', state: 'pending', startTime: past });
    RewardModel.create(app.database, { ...usual, id: 'past', purgeTime: past });
  });
  standIns.goOffline();
  await app.rewards.initialize();
  expect((await app.repository.findById('begins'))?.state).toBe('active');
  await app.rewards.cleanupRewards();
  expect(await app.repository.findById('past', { includeSoftDeleted: true })).toBeNull();
});

it('counts the new stamps of what the person finds and can still use', async () => {
  const before = await app.rewards.getStats(CARD);
  expect(before).toMatchObject({ badgeCount: before.unnotifiedStamps, activeRewards: 2, expiredRewards: 0 });
  await app.till({ till: 'stamp', name: 'Eight cups' });
  expect((await app.rewards.getStats()).unnotifiedStamps).toBe(before.unnotifiedStamps + 1);
  app.database.write(() => RewardModel.mark(app.reward('Eight cups'), { visible: false }));
  expect(await app.rewards.getStats(CARD)).toMatchObject({ activeRewards: 1 });
});
