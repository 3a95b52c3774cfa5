import { startTestCards, type TestCards } from '@/cards/testing/cardServices';
import { globalEventEmitter } from '@/core/events/bus';
import { getPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { getSyncEngine } from '@/remote/sync/models/models';
import { createPersonRepositoryService } from '@/settings/person/personRepository';
import { createPersonService, type PersonService } from '@/settings/person/personService';
import { type PersonKey, personId } from '../../../tools/backend/world/people';

export interface TestAccount extends TestCards {
  personService: PersonService;
  id: string;
  /** The server's record of the person. */
  onServer: () => Record<string, unknown>;
}

/** Somebody of the invented world, signed in, with their cards. */
export async function startTestAccount(who: PersonKey): Promise<TestAccount> {
  const id = personId(who);
  const app = await startTestCards(id);
  await getSyncEngine().sync('Person');
  const personRepository = createPersonRepositoryService(globalEventEmitter);
  const personService = createPersonService(personRepository, globalEventEmitter, app.service);
  setPartyServices({
    ...getPartyServices(),
    personRepository,
    personService,
    cardService: app.cards,
    remoteService: app.service,
    openOrders: { count: 0 },
  } as unknown as PartyServices);
  return { ...app, id, personService, onServer: () => app.backend.records.find('person', id)?.row ?? {} };
}

afterEach(() => {
  DeferredOperationsService.cleanup();
  DeferredOperationsService.clearAll();
});
