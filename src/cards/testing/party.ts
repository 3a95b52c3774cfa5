import { getPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { startTestCards, type TestCards } from './cardServices';

/** The services of a signed-in person with the card service where screens look for it, and a queue that starts empty. */
export async function startTestParty(): Promise<TestCards> {
  const app = await startTestCards();
  setPartyServices({ ...getPartyServices(), cardService: app.cards } as PartyServices);
  DeferredOperationsService.clearAll();
  return app;
}

afterEach(() => {
  DeferredOperationsService.cleanup();
  DeferredOperationsService.clearAll();
});
