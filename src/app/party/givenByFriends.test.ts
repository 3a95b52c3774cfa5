/** What friends give each other, on the phones of both: it is in one wallet at a time, and nobody uses it twice. */
import { globalEventEmitter as bus } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import type { PartyServices } from '@/core/services';
import { isCardOffered } from '@/data/records/cards/card';
import { EntityType, type Sharing } from '@/data/records/person/sharing';
import { standIns } from '@/platform/standIns';
import { DeferredOperationsService } from '@/remote/deferred/queue';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { getSyncEngine } from '@/remote/sync/models/models';
import { setDeferredOperations } from '@/settings/deferredOperations';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { cardId, mobileOf, type PersonKey, personId } from '../../../tools/backend/world/people';
import { startTestApp, type TestApp } from '../testing/testApp';
import { bootstrapParty, resetPartyBootstrap } from './bootstrap';
import { disposePartyServices } from './disposal';

// Nobody looks at sheets here.
jest.mock('@/payments/sheet/openPaymentSheet', () => ({}));

let app: TestApp;
let services: PartyServices;

async function takePhoneOf(person: PersonKey): Promise<void> {
  await disposePartyServices();
  resetPartyBootstrap();
  await app.signIn(person);
  await NetworkMonitor.initialize();
  services = await bootstrapParty();
  setDeferredOperations(DeferredOperationsService);
  await DeferredOperationsService.initialize();
  for (const model of ['Person', 'CardMaster', 'Card', 'Offer'] as const) await getSyncEngine().sync(model);
}

beforeEach(async () => {
  app = await startTestApp();
  await globalI18nManager.init();
});
afterEach(async () => {
  await disposePartyServices();
  setDeferredOperations(null);
  NetworkMonitor.cleanup();
});

/** Leaves the giver's phone in hand. */
async function give(from: PersonKey, to: PersonKey, type: EntityType, id: string): Promise<void> {
  await takePhoneOf(from);
  const recipient = { mobile: mobileOf(to), name: to };
  const [receipt] = await services.sharingService.shareToMany({ type, id }, 'transfer', [recipient]);
  expect(receipt?.refusal).toBeUndefined();
}

/** What the giver is told who wants it back. */
async function takeBack(from: PersonKey, id: string) {
  await takePhoneOf(from);
  const [sharing] = (await services.sharingService.getSharingsForEntity(id)) as Sharing[];
  return (await services.sharingService.cancelSharing(sharing?.id ?? '')).success;
}

const find = (model: 'card' | 'offer', id: string) => app.backend.records.find(model, id)?.row;

describe('a gift card', () => {
  const GIFT = cardId('mira', 'pixelyard');
  const SHOP = cardId('emil', 'kettlewren');
  const received = async () => {
    const cards = await services.cardRepository.findByMasterId(masterId('pixelyard'));
    const card = cards.find(({ sharer }) => sharer);
    if (!card) throw new Error('Nothing was given');
    return card;
  };
  const balances = async (): Promise<readonly number[]> =>
    (await services.paymentService.getAvailableMethods({ cardId: SHOP, types: ['storedvalue'] })).map(
      ({ amount }) => amount,
    );

  beforeEach(async () => {
    await give('mira', 'emil', EntityType.CARD, GIFT);
    await takePhoneOf('emil');
    // "Not now", when it came up.
    await services.cardService.markNotified([(await received()).id]);
  });

  it('that was put off pays and takes nothing before the yes, which the server hears although it had failed', async () => {
    const { id } = await received();
    expect([isCardOffered(await received()), await balances()]).toEqual([true, []]);
    const onwards = { masterId: masterId('pixelyard'), personId: personId('emil'), toMobile: mobileOf('kenji') };
    await expect(services.paymentService.sendPayment({ ...onwards, cardId: id, amount: 5 })).rejects.toThrow();

    app.backend.faults.add({ call: 'Cards.accept', fault: { kind: 'status', status: 500 } });
    await expect(services.cardService.acceptCard(id)).rejects.toMatchObject({ statusCode: 500 });
    for (let tries = 0; tries < 5; tries += 1) await DeferredOperationsService.forceProcess();
    app.backend.faults.clear();
    services.remoteService.resetCircuitBreaker();
    await DeferredOperationsService.forceProcess();
    expect([isCardOffered(await received()), await balances()]).toEqual([false, [36.5]]);
    expect([await takeBack('mira', GIFT), find('card', GIFT)?.state]).toEqual([false, 'transferred']);
  });

  it.each(['declineCard', 'deleteCard'] as const)('that the other phone accepts survives a late no: %s', async (no) => {
    const { id } = await received();
    standIns.goOffline();
    await services.cardService[no](id).catch(() => undefined);
    const headers = { authorization: `Bearer ${app.backend.signIn(personId('emil'))}` };
    await fetch(`${app.backend.url}/cards/${id}/accept`, { method: 'POST', headers, body: '{}' });
    // Whatever waits has to be there still when the app is started anew.
    DeferredOperationsService.cleanup();
    const told = jest.fn();
    const stop = bus.on(Events.UI_DIALOG_SHOW, told);
    standIns.goOnline();
    await DeferredOperationsService.initialize();
    for (const _round of [1, 2]) await getSyncEngine().sync('Card', { force: true });
    stop();
    expect(told.mock.calls).toMatchObject([[{ title: 'This card is yours' }]]);
    expect([isCardOffered(await received()), await balances()]).toEqual([false, [36.5]]);
    // The money is in one place.
    expect(find('card', GIFT)).toMatchObject({ state: 'transferred', storedValue: { balance: 0 } });
  });

  it('that is deleted goes back to the giver', async () => {
    await services.cardService.deleteCard((await received()).id);
    await expect(received()).rejects.toThrow();
    await takePhoneOf('mira');
    expect(await services.cardRepository.findById(GIFT)).toMatchObject({
      state: 'active',
      storedValue: { balance: 36.5 },
    });
    // Nobody is invited to pay for it.
    expect(await services.sharingService.findGift({ type: EntityType.CARD, id: GIFT })).toMatchObject({
      modes: ['transfer'],
    });
  });
});

it('a voucher that the friend has paid with can not be taken back, though they never looked at it', async () => {
  const [voucher] = app.backend.records.live('offer', personId('lina')).filter(({ title }) => title === 'S$20 voucher');
  const id = String(voucher?.id);
  await give('lina', 'mira', EntityType.OFFER, id);
  await takePhoneOf('mira');
  const shop = { cardId: cardId('mira', 'morrowbean') };
  const [method] = await services.paymentService.getAvailableMethods({ ...shop, types: ['voucher'] });
  expect(method?.amount).toBe(20);
  const leg = { ...shop, method: 'voucher', provider: method?.provider, key: method?.key, amount: 20, currency: 'SGD' };
  const context = { masterId: masterId('morrowbean'), order: { id: 'bill' } };
  const told = new Promise((resolve) => bus.once(Events.OFFER_NOTIFIED, resolve));
  const [result] = await services.paymentService.processPayments([leg as never], context);
  expect(result).toMatchObject({ success: true });
  expect(await told).toMatchObject({ offerId: method?.key, view: true });
  expect([await takeBack('lina', id), find('offer', id)?.state]).toEqual([false, 'transferred']);
});
