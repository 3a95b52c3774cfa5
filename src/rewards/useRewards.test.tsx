import { act, renderHook } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { RealmProvider } from '@/data/hooks/live';
import { CardModel } from '@/data/records/cards/card';
import { OfferModel } from '@/data/records/offers/offer';
import { type Reward, RewardModel } from '@/data/records/rewards/reward';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { Database } from '@/platform/database/types';
import { createRewardRepositoryService } from './rewardRepository';
import { useOfferStates, useRewardInstance, useRewards } from './useRewards';

let database: Database;
beforeEach(async () => {
  database = await openTestDatabase();
  setPartyServices({ rewardRepository: createRewardRepositoryService(bus) } as unknown as PartyServices);
});
afterEach(clearPartyServices);

const usual = { masterId: 'm', personId: 'p' };
function follow<Answer>(hook: () => Answer) {
  const wrapper = ({ children }: { children: ReactNode }) => (
    <RealmProvider database={database}>{children}</RealmProvider>
  );
  return renderHook(hook, { wrapper }).result;
}

it('collects stamp after stamp, from level to level, until the card is full', async () => {
  const levels = [{ stamps: [{ stamped: true }, {}] }, { level: 7, stamps: [{}] }];
  database.write(() => RewardModel.create(database, { ...usual, id: 'r', state: 'active', levels }));
  const told: unknown[] = [];
  const stop = bus.on(Events.REWARD_STAMP_PROCESSED, (news) => told.push(news));
  const { collectStamp } = follow(useRewards).current;
  const card = follow(() => useRewardInstance('r'));
  const results: object[] = [];
  for (let turn = 0; turn < 3; turn += 1) await act(async () => void results.push(await collectStamp('r')));
  stop();
  expect(results).toMatchObject([{ success: true, levelCompleted: true }, { success: true }, { success: false }]);
  expect(told).toMatchObject([{ rewardId: 'r', level: 1 }, { level: 7 }]);
  expect(card.current.reward?.isCompleted).toBe(true);
  expect(database.objectForPrimaryKey<Reward>('Reward', 'r')?.transactions).toHaveLength(2);
  await expect(collectStamp('none')).rejects.toMatchObject({ code: 'reward_not_found_digital' });
});

it('keeps a stamp card in sight that its brand takes back, and collects no more on it', () => {
  const row = { ...usual, id: 'r', state: 'active', levels: [{ stamps: [{}] }] };
  const stored = database.write(() => RewardModel.create(database, row));
  const [list, one] = [follow(useRewards), follow(() => useRewardInstance('r'))];
  expect(list.current.activeRewards).toHaveLength(1);
  act(() => void database.write(() => RewardModel.update(database, stored, { when: { withdrawn: new Date() } })));
  expect([list.current.activeRewards.length, one.current.reward?.isActive]).toEqual([0, false]);
});

it('lists no stamp cards of a card that the person has hidden', () => {
  database.write(() => {
    for (const id of ['held', 'hidden']) {
      CardModel.create(database, { ...usual, id, hiddenAt: id === 'hidden' ? new Date() : null });
      RewardModel.create(database, { ...usual, id, cardId: id, state: 'active', levels: [{ stamps: [{}] }] });
    }
  });
  expect(follow(useRewards).current.rewards.map(({ id }) => id)).toEqual(['held']);
});

it('tells how it stands with vouchers', () => {
  const [past, later] = [new Date(Date.now() - 1000), new Date(Date.now() + 3_600_000)];
  const offers = {
    active: { state: 'active', endTime: later },
    expired: { state: 'active', endTime: past },
    redeemed: { state: 'redeemed', when: { redeemed: past } },
    fully_redeemed: { state: 'fullyredeemed' },
  };
  database.write(() => {
    for (const [id, row] of Object.entries(offers)) OfferModel.create(database, { ...usual, id, ...row });
  });
  const [states, redeemedAt, endTimes] = follow(() => useOfferStates([...Object.keys(offers), 'unknown'])).current;
  for (const [id, state] of states) expect(state).toBe(id);
  expect([states.size, [...redeemedAt.keys()], [...endTimes.keys()].sort()]).toEqual([
    5,
    ['redeemed'],
    ['active', 'expired'],
  ]);
});
