import { createCardService } from '@/cards/services/cardService';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { hasPartyServices } from '@/core/services';
import { cacheStorage } from '@/core/storage/stores';
import { until } from '@/core/testing/until';
import { DatabaseManager } from '@/data/database/manager';
import { keepUnsent, readUnsent } from '@/data/database/unsent';
import { SPOT_SESSION_CACHE_KEY } from '@/location/spots/sessionStore';
import { getSyncEngine } from '@/remote/sync/models/models';
import { cardId, personId } from '../../../tools/backend/world/people';
import { clearPersonalData, disownPhone } from '../personalData';
import { runAll } from '../services/lifetime';
import { LogoutService } from '../signOut';
import { startTestApp, type TestApp } from '../testing/testApp';
import { bootstrapParty, getPendingUpgradeUpload, resetPartyBootstrap } from './bootstrap';
import { disposePartyServices } from './disposal';
import { triggerPartySyncPhases } from './syncPhases';

jest.mock('@/cards/services/cardService', () => {
  const actual = jest.requireActual('@/cards/services/cardService');
  return { ...actual, createCardService: jest.fn(actual.createCardService) };
});

let app: TestApp;

const cardsOnPhone = () => app.database.objects<{ personId: string }>('Card').map(({ personId: holder }) => holder);

const typesOnPhone = () =>
  app.database.schema
    .filter(({ name, embedded }) => !embedded && app.database.objects(name).length > 0)
    .map(({ name }) => name)
    .sort();

/** Starts the mode as its shell does. */
async function startParty() {
  const isReady = new Promise((resolve) => globalEventEmitter.once(Events.APP_READY, resolve));
  const services = await bootstrapParty();
  await isReady;
  await getPendingUpgradeUpload();
  await triggerPartySyncPhases(services, getSyncEngine(), () => undefined);
  return services;
}

async function signOut() {
  globalEventEmitter.emit(Events.AUTH_USER_LOGOUT, {});
  await LogoutService.flush();
  await LogoutService.logout();
  await disposePartyServices();
}

beforeEach(async () => {
  app = await startTestApp();
  await app.signIn('mira');
});
afterEach(disposePartyServices);

it('builds every service and brings the person’s cards', async () => {
  const services = await startParty();
  expect(Object.entries(services).filter(([, service]) => !service)).toEqual([]);
  await expect(bootstrapParty()).resolves.toBe(services);
  expect(new Set(cardsOnPhone())).toEqual(new Set([personId('mira')]));
  expect(services.personService.getPersonId()).toBe(personId('mira'));
});

it('shows the next person nothing of the last one', async () => {
  await startParty();
  await signOut();
  expect([typesOnPhone(), hasPartyServices()]).toEqual([['CardMaster', 'Merchant', 'Settings', 'Widget'], false]);
  await app.signIn('kenji');
  const { personService } = await startParty();
  expect(new Set(cardsOnPhone())).toEqual(new Set([personId('kenji')]));
  expect(personService.getPersonId()).toBe(personId('kenji'));
});

it.each([
  { end: 'a sign-in that lapsed', next: 'kenji', leave: async () => undefined },
  { end: 'a sign-out that was cut short', next: 'kenji', leave: async () => disownPhone() },
  { end: 'a sign-out that left the cursors', next: 'mira', leave: () => runAll([disownPhone, clearPersonalData]) },
] as const)('shows $next everything of theirs, and that only, after $end', async ({ next, leave }) => {
  await startParty();
  await leave();
  await disposePartyServices();
  await app.signIn(next);
  await startParty();
  const held = app.backend.records.live('card', personId(next));
  expect(cardsOnPhone()).toEqual(held.map(() => personId(next)));
});

it('writes no shift of the last person back when its widgets let go of it', async () => {
  const { spotSessionManager, widgetService } = await startParty();
  const shift = spotSessionManager.clockIn('c1', { placeId: 'shop' });
  const site = { key: 'site', kind: 'uri', param: { uri: 'https://shop.test' } };
  const card = { cardId: 'c1', personId: 'mira', card: { widgets: [] }, cardMaster: { widgets: [site] }, acl: [] };
  const context = { ...card, shift } as unknown as Parameters<typeof widgetService.getWidgetsForCard>[1];
  expect(await widgetService.getWidgetsForCard('c1', context)).toHaveLength(1);
  await signOut();
  expect(cacheStorage.contains(SPOT_SESSION_CACHE_KEY)).toBe(false);
});

it('hears whether an order stands before its person leaves, and leaves them no full bag', async () => {
  const { bagService, openOrders } = await startParty();
  const [userId, card] = [personId('mira'), cardId('mira', 'umaroku')];
  const ramen = { sku: 'shoyu', variantId: 'shoyu', title: 'Shoyu ramen', unitPrice: 14 };
  await bagService.addItem(card, 'default', ramen);
  const bag = await bagService.refresh(card, 'default');
  if (!bag) throw new Error('No bag');
  const order = { cardId: card, bagData: bag.toJSON(), mode: 'orderpay', userId } as const;
  const { checkoutId } = await bagService.prepareCheckout(order);
  // The answer is lost, and so is the first question about it.
  app.backend.faults.add({ call: 'Cards.order', times: 2, fault: { kind: 'drop', when: 'after' } });
  app.backend.faults.add({ call: 'Card.orderStatus', times: 2, fault: { kind: 'drop', when: 'before' } });
  void bagService.executeCheckout(checkoutId).catch(() => undefined);
  await until(() => app.backend.received('Card.orderStatus').length > 0);
  expect(openOrders.count).toBe(1);
  // Whoever asks for a sign-out is still there at first.
  await LogoutService.flush();
  await signOut();
  const kept = app.backend.records.live('widgetdata', userId).filter(({ key }) => key === 'bag');
  expect(JSON.stringify(kept)).toMatch('"items":[]');
});

it('gives up a start that the person signs out of, and begins anew for the next one', async () => {
  const start = bootstrapParty();
  await disposePartyServices();
  await expect(start).rejects.toThrow('The mode has ended');
  expect([hasPartyServices(), app.backend.received()]).toEqual([false, []]);
  expect(await bootstrapParty()).toHaveProperty('cardService');
});

it('leaves nothing behind, at whatever moment of the start the person signs out', async () => {
  let isBuilt = false;
  for (let moments = 0; !isBuilt; moments += 1) {
    const start = bootstrapParty().then(
      () => {
        isBuilt = true;
      },
      // Any other failure would come at each moment.
      (cause) => expect(String(cause)).toMatch('The mode has ended'),
    );
    for (let moment = 0; moment < moments; moment += 1) await null;
    await disposePartyServices();
    await start;
    expect(hasPartyServices()).toBe(false);
  }
});

it('can be tried again after a failure', async () => {
  const failure = jest.spyOn(DatabaseManager, 'initialize').mockRejectedValueOnce(new Error('disk full'));
  await expect(bootstrapParty()).rejects.toThrow('disk full');
  expect(await bootstrapParty()).toHaveProperty('cardService');
  expect(failure).toHaveBeenCalledTimes(2);
});

it('knows the person before their record has come', async () => {
  expect(app.database.objects('Person')).toHaveLength(0);
  await bootstrapParty();
  expect(jest.mocked(createCardService).mock.lastCall?.[5]).toBe(personId('mira'));
});

it('serves those who waited for it and ask for records at once', async () => {
  await bootstrapParty();
  globalEventEmitter.emit(Events.SYNC_MODEL_REQUESTED, { models: 'CardMaster' });
  await until(() => app.backend.received('Sync.sync.cardmaster').length > 0);
});

it('stops synchronising when the person signs out meanwhile', async () => {
  const services = await bootstrapParty();
  const onSynced = jest.fn();
  const restored = jest.fn();
  const stop = globalEventEmitter.on(Events.PARTY_CARD_RESTORATION_COMPLETED, restored);
  const phases = triggerPartySyncPhases(services, getSyncEngine(), onSynced);
  await LogoutService.logout();
  await phases;
  stop();
  expect([restored.mock.calls, onSynced.mock.calls, cardsOnPhone()]).toEqual([[], [], []]);
});

describe('after the database was replaced', () => {
  const card = cardId('mira', 'morrowbean');
  const nameOnServer = () => app.backend.records.find('card', card)?.row.displayName;
  const edit = { id: card, personId: personId('mira'), displayName: 'Edited', _delta: ['displayName'] };

  beforeEach(async () => {
    await keepUnsent({ dirtyRecords: { Card: [edit] }, personRelated: {} });
    restart();
  });

  /** The next process finds what this one has kept. */
  function restart() {
    DatabaseManager.reset();
  }

  it('uploads what the old one had not sent, before anything comes down', async () => {
    const { cardRepository } = await startParty();
    expect(nameOnServer()).toBe('Edited');
    expect((await cardRepository.findById(card))?.displayName).toBe('Edited');
    expect(await readUnsent()).toBeNull();
  });

  it('keeps what it could not send for the next start', async () => {
    app.backend.faults.add({
      call: 'Sync.sync.card',
      times: 1,
      fault: { kind: 'status', status: 403, code: 'request_forbidden' },
    });
    await startParty();
    expect(nameOnServer()).not.toBe('Edited');
    expect(await readUnsent()).toMatchObject({ fullSync: false, dirtyRecords: { Card: [{ id: card }] } });
    await resetPartyBootstrap();
    restart();
    await startParty();
    expect([nameOnServer(), await readUnsent()]).toEqual(['Edited', null]);
  });

  /** As a screen does it: the change is stored, and its upload begins. */
  function rename(displayName: string) {
    const database = DatabaseManager.getInstance();
    const row = { id: card, personId: personId('mira'), masterId: 'm', createdAt: new Date(), displayName };
    database.write(() => database.create('Card', { ...row, _delta: ['displayName'] }, 'all'));
    return getSyncEngine().sync('Card', { force: true });
  }

  it.each([
    { upload: 'had failed', fault: { kind: 'status', status: 403, code: 'request_forbidden' } },
    { upload: 'took its time', fault: { kind: 'delay', ms: 100 } },
  ] as const)('does not undo what was edited since the upload $upload', async ({ fault }) => {
    app.backend.faults.add({ call: 'Sync.sync.card', times: 1, fault });
    await bootstrapParty();
    await until(() => app.backend.received('Sync.sync.card').length);
    await rename('Newer');
    await getPendingUpgradeUpload();
    expect(nameOnServer()).toBe('Newer');
    await resetPartyBootstrap();
    restart();
    await startParty();
    expect([nameOnServer(), await readUnsent()]).toEqual(['Newer', null]);
  });
});
