/** The message services of somebody of the invented world, and the backend that knows what the brands have written. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { MMKV_INSTANCE_IDS } from '@/core/storage/catalogue';
import { openStore } from '@/core/storage/stores';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Message } from '@/data/records/message';
import type { Database, Stored } from '@/platform/database/types';
import { initDeferredActions } from '@/remote/deferred/handlers';
import { DeferredOperationsService as queue } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine, resetSyncEngine } from '@/remote/sync/models/models';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { type PersonKey, personId as personIdOf } from '../../../tools/backend/world/people';
import { createMessageRepositoryService, type MessageRepositoryService } from '../messageRepository';
import { createMessageService, type MessageService } from '../messageService';
import { MessageResourceService } from '../pages/resourceService';
import { forgetMessagePages } from '../store/session';

export interface TestMessages extends TestRemote {
  readonly personId: string;
  readonly repository: MessageRepositoryService;
  readonly messages: MessageService;
  readonly resources: MessageResourceService;
  /** By its subject, or the beginning of it. */
  message(subject: string): Stored<Message>;
  sync(): Promise<void>;
}

const held = <T>(database: Database, type: string) => ({
  findById: async (id: string) => database.objectForPrimaryKey<T>(type, id),
  findByIds: async (ids: readonly string[]) => [...database.objects<T>(type).filtered('id IN $0', [...ids])],
});

const cleanups: Array<() => unknown> = [];

export async function startTestMessages(person: PersonKey = 'mira'): Promise<TestMessages> {
  await globalI18nManager.init();
  const remote = await startTestRemote();
  const { database, service: remoteService, settings } = remote;
  const personId = personIdOf(person);
  // The feed is that of the countries that the phone names.
  openStore(MMKV_INSTANCE_IDS.INSTALLATION_CONTEXT).set('regions', '["SG"]');
  await remote.signIn(personId);
  await NetworkMonitor.initialize();
  const sync = async () => {
    for (const model of ['CardMaster', 'Card', 'Message', 'DiscoverMessage']) await getSyncEngine().sync(model);
  };
  await sync();

  const cardRepository = held<Card>(database, 'Card');
  const cardMasterRepository = held<CardMaster>(database, 'CardMaster');
  const repository = createMessageRepositoryService(bus);
  const resources = new MessageResourceService(bus);
  const messages = createMessageService(repository, bus, remoteService, resources);
  setPartyServices({
    eventEmitter: bus,
    personService: { getPersonId: () => personId },
    settingsService: settings,
    cardRepository,
    cardMasterRepository,
    messageRepository: repository,
    messageService: messages,
    messageResourceService: resources,
  } as unknown as PartyServices);
  initDeferredActions(() => ({ messageService: messages }) as never);
  await queue.initialize();
  cleanups.push(
    () => messages.dispose(),
    () => resources.dispose(),
  );

  const message = (subject: string): Stored<Message> => {
    const [found] = database.objects<Message>('Message').filtered('subject BEGINSWITH $0', subject);
    if (!found) throw new Error(`Nobody has written “${subject}”`);
    return found;
  };
  return { ...remote, personId, repository, messages, resources, message, sync };
}

afterEach(async () => {
  for (const end of cleanups.splice(0)) await end();
  await forgetMessagePages();
  queue.cleanup();
  queue.clearAll();
  initDeferredActions(null);
  NetworkMonitor.cleanup();
  resetSyncEngine();
  clearPartyServices();
});
