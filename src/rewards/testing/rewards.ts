/** The stamp cards of somebody of the invented world, and the till that stamps them. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import type { PlainObject } from '@/core/util/objects';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Reward } from '@/data/records/rewards/reward';
import type { Stored } from '@/platform/database/types';
import { initDeferredActions } from '@/remote/deferred/handlers';
import { DeferredOperationsService as queue } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine, resetSyncEngine } from '@/remote/sync/models/models';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { setDeferredOperations } from '@/settings/deferredOperations';
import { obeyTill } from '../../../tools/backend/till';
import { type PersonKey, personId } from '../../../tools/backend/world/people';
import { createRewardRepositoryService, type RewardRepositoryService } from '../rewardRepository';
import { createRewardService, type RewardService } from '../rewardService';

export interface TestRewards extends TestRemote {
  readonly repository: RewardRepositoryService;
  readonly rewards: RewardService;
  reward(name: string): Stored<Reward>;
  /** Something happens at the brand's till, and the phone hears of it. */
  till(order: PlainObject): Promise<void>;
  sync(): Promise<void>;
}

let running: RewardService | undefined;

export async function startTestRewards(person: PersonKey): Promise<TestRewards> {
  await globalI18nManager.init();
  const remote = await startTestRemote();
  const { database, backend } = remote;
  await remote.signIn(personId(person));
  await NetworkMonitor.initialize();
  const sync = async () => {
    for (const model of ['CardMaster', 'Card', 'Offer', 'Reward']) await getSyncEngine().sync(model);
  };
  await sync();
  const find = (id: string) => database.objectForPrimaryKey<Card>('Card', id);
  const cards = { findById: async (id: string) => find(id), findOneActiveById: async (id: string) => find(id) };
  const masters = { findById: async (id: string) => database.objectForPrimaryKey<CardMaster>('CardMaster', id) };
  const repository = createRewardRepositoryService(bus);
  const rewards = createRewardService(repository, cards, masters, bus, remote.service, () => true);
  running = rewards;
  setPartyServices({ rewardRepository: repository, rewardService: rewards } as unknown as PartyServices);
  initDeferredActions(() => ({ rewardService: rewards }) as never);
  setDeferredOperations(queue);
  await queue.initialize();
  return {
    ...remote,
    repository,
    rewards,
    sync,
    reward(name) {
      const [found] = database.objects<Reward>('Reward').filtered('name == $0', name);
      if (!found) throw new Error(`No stamp card “${name}”`);
      return found;
    },
    async till(order) {
      obeyTill({ person, ...order }, backend);
      await sync();
    },
  };
}

afterEach(() => {
  running?.dispose();
  running = undefined;
  setDeferredOperations(null);
  queue.cleanup();
  queue.clearAll();
  initDeferredActions(null);
  NetworkMonitor.cleanup();
  resetSyncEngine();
  clearPartyServices();
});
