/** The offer services of a signed-in person with a card, and a backend that knows the offers. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import type { PartyServices } from '@/core/services';
import type { Row } from '@/data/records/base/rows';
import { type Card, CardModel } from '@/data/records/cards/card';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import type { Offer } from '@/data/records/offers/offer';
import type { Database } from '@/platform/database/types';
import { DeferredOperationsService as queue } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine, resetSyncEngine } from '@/remote/sync/models/models';
import { startTestRemote, type TestRemote } from '@/remote/testing/testRemote';
import { createOfferRepositoryService, type OfferRepositoryService } from '../offerRepository';
import { createOfferService, type OfferService } from '../offerService';

export const MIA = 'aaaaaaaaaaaaaaaaaaaaaaaa';
const ISSUED = '2026-01-01T00:00:00.000Z';

export interface TestOffers extends TestRemote {
  offers: OfferService;
  repository: OfferRepositoryService;
  /** Gives the person an offer, and brings it to the phone. */
  give(row: Row): Promise<Offer>;
  stored(id: string): Offer;
  /** The service of the next run of the app: of the one before only what was stored is left. */
  restart(): OfferService;
}

/** Cards as far as offers ask for them: those of the phone, each active unless it is gone. */
function cardsIn(database: Database) {
  const held = () => database.objects<Card>('Card').filtered('deletedAt == null');
  return {
    findById: async (id: string) => held().filtered('id == $0', id)[0] ?? null,
    findOneActiveById: async (id: string) => held().filtered('id == $0 && state == "active"', id)[0] ?? null,
    findByMasterId: async (masterId: string) => [...held().filtered('masterId == $0', masterId)],
  } as unknown as PartyServices['cardRepository'];
}

let running: OfferService | null = null;

export async function startTestOffers(): Promise<TestOffers> {
  const account = { id: 'account', _model: 'account', personId: MIA };
  const remote = await startTestRemote({ world: [{ owner: MIA, row: account }] });
  const { database, backend } = remote;
  await remote.signIn(MIA);
  await NetworkMonitor.initialize();
  database.write(() => {
    const widgets = [{ id: 'offers', kind: 'offer', key: 'offer' }];
    CardMasterModel.create(database, { id: 'club', name: 'Club', brand: { short: 'The Club' }, widgets });
    CardModel.create(database, { id: 'card', masterId: 'club', personId: MIA, state: 'active' });
  });
  const cards = cardsIn(database);
  const masters = { findById: async (id: string) => database.objectForPrimaryKey<CardMaster>('CardMaster', id) };
  const repository = createOfferRepositoryService(bus, cards);
  const restart = (): OfferService => {
    running?.dispose();
    running = createOfferService(repository, cards, masters, bus, remote.service);
    return running;
  };

  const stored = (id: string): Offer => {
    const offer = database.objectForPrimaryKey<Offer>('Offer', id);
    if (!offer) throw new Error(`No offer ${id}`);
    return offer;
  };
  const give = async (row: Row): Promise<Offer> => {
    const id = String(row.id ?? 'offer');
    const usual = { masterId: 'template', cardId: 'card', personId: MIA, state: 'active', when: { issued: ISSUED } };
    backend.records.put({ ...usual, ...row, id, _model: 'offer' }, MIA);
    await getSyncEngine().sync('Offer');
    return stored(id);
  };
  return { ...remote, offers: restart(), repository, give, stored, restart };
}

afterEach(() => {
  running?.dispose();
  running = null;
  queue.cleanup();
  queue.clearAll();
  NetworkMonitor.cleanup();
  resetSyncEngine();
});
