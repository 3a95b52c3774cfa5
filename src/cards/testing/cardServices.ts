import { globalEventEmitter } from '@/core/events/bus';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import type { SpotSessionManager } from '@/location/spots/sessions';
import { getSyncEngine, resetSyncEngine } from '@/remote/sync/models/models';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import type { Row } from '../../../tools/backend/records';
import type { World } from '../../../tools/backend/world/world';
import { createCardMasterRepositoryService } from '../records/cardMasterRepository';
import { type CardRepositoryService, createCardRepositoryService } from '../records/cardRepository';
import { type CardMasterService, createCardMasterService } from '../services/cardMasterService';
import { type CardService, createCardService } from '../services/cardService';

export const MIA = 'aaaaaaaaaaaaaaaaaaaaaaaa';

export interface TestCards extends TestRemote {
  cards: CardService;
  cardRepository: CardRepositoryService;
  cardMasterService: CardMasterService;
}

const master = (id: string, more: object = {}): Row => ({
  id,
  _model: 'cardmaster',
  name: id,
  features: { managed: true },
  flows: { signup: { steps: ['register', 'done'] } },
  ...more,
});

const WORLD: World = [
  { owner: MIA, row: { id: MIA, _model: 'person' } },
  { owner: MIA, row: { id: 'account', _model: 'account', personId: MIA } },
  { owner: null, row: master('club', { placeListIds: ['stores'] }) },
  { owner: null, row: master('pair', { policies: { perUser: 2, perOrder: 1 } }) },
  { owner: null, row: { id: 'stores', _model: 'placelist', ids: ['shop'] } },
  { owner: null, row: { id: 'shop', _model: 'place', name: 'Shop' } },
];

/** The card that somebody has sent to the person. */
const SENT = { flow: { steps: ['register', 'done'], at: -1 }, when: { issued: '2026-01-01T00:00:00Z' } };

let services: TestCards | null = null;

const sent = { id: 'sent', _model: 'card', masterId: 'club', personId: MIA, state: 'active', ...SENT };

/**
 * The services of a signed-in person with one card that was sent, "sent", and a backend that knows them; or
 * of somebody from the whole invented world.
 */
export async function startTestCards(personId = MIA): Promise<TestCards> {
  const remote = await startTestRemote(personId === MIA ? { world: [...WORLD, { owner: MIA, row: sent }] } : {});
  await remote.signIn(personId);
  for (const model of ['CardMaster', 'Card']) await getSyncEngine().sync(model);
  const bus = globalEventEmitter;
  const cardRepository = createCardRepositoryService(bus);
  const cardMasterRepository = createCardMasterRepositoryService(bus);
  const cardMasterService = createCardMasterService(cardMasterRepository, cardRepository, bus);
  const shifts = {} as SpotSessionManager;
  const cards = createCardService(
    cardRepository,
    cardMasterRepository,
    bus,
    remote.service,
    shifts,
    personId,
    cardMasterService,
  );
  setPartyServices({ cardRepository, cardMasterRepository, eventEmitter: bus } as PartyServices);
  services = { ...remote, cards, cardRepository, cardMasterService };
  return services;
}

afterEach(() => {
  services?.cards.dispose();
  services?.cardMasterService.dispose();
  services = null;
  resetSyncEngine();
  clearPartyServices();
});
