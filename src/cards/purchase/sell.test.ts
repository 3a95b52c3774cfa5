import { OrderService } from '@/commerce/orderService';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, getPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import { getValue } from '@/core/util/objects';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import { getSyncEngine } from '@/remote/sync/models/models';
import type { BrandKey } from '../../../tools/backend/world/brands';
import { masterId } from '../../../tools/backend/world/cardMasters';
import { personId } from '../../../tools/backend/world/people';
import { buildDenominations } from '../giftCards/denominations';
import { prepareGiftCardOrder } from '../giftCards/giftCardSale';
import { preparePayToJoinOrder } from '../join/payToJoinSale';
import { getCardMasterPricings } from '../pricings';
import { buildCardRegistrationRequest } from '../registrationRequest';
import { startTestCards, type TestCards } from '../testing/cardServices';
import { chargeAtBackend, PlayedPayments } from '../testing/payments';
import { type PurchaseEnd, welcomeBoughtCards } from './boughtCards';
import { payForCard } from './cardStepPayment';
import { type Sale, sell } from './sell';

// Nobody looks at dialogs here.
jest.mock('@/shared/ui/overlays/showErrorDialog', () => ({}));

const MIRA = personId('mira');
const ANNOUNCED = [Events.CARD_CREATED, Events.CARD_REGISTRATION_REQUESTED, Events.NAVIGATION_REQUESTED] as const;

let app: TestCards;
let payments: PlayedPayments;
let accepted: jest.SpyInstance;
/** What was announced after the payment; the server's rows announce themselves before. */
let told: [event: string, cardId: unknown][];
let ends: PurchaseEnd[];
let releases: (() => void)[];

/** A screen that is asked for has it in its own parameters. */
const cardIdOf = (data: unknown): unknown => getValue(data, 'cardId') ?? getValue(data, 'params.params.params.cardId');

beforeEach(async () => {
  app = await startTestCards(MIRA);
  payments = new PlayedPayments(chargeAtBackend(app.service));
  const { cards: cardService, cardMasterService } = app;
  setPartyServices({ ...getPartyServices(), cardService, cardMasterService, cardPayments: payments } as PartyServices);
  accepted = jest.spyOn(cardService, 'acceptCard').mockRejectedValue(new Error('offline'));
  told = [];
  ends = [];
  releases = ANNOUNCED.map((event) =>
    globalEventEmitter.on(event, (data) => {
      if (event !== Events.CARD_CREATED || Object(data).skipEngage) told.push([event, cardIdOf(data)]);
    }),
  );
});
afterEach(() => {
  for (const release of releases) release();
});

async function masterOf(brand: BrandKey): Promise<CardMaster> {
  const master = await app.cardMasterService.findById(masterId(brand));
  if (!master) throw new Error(`${brand} is missing`);
  return master;
}

interface Wish {
  readonly targetCardId?: string;
  readonly needsRegistration?: boolean;
}

/** Presses the button and waits for the sheet. `ended` settles with the sale. */
async function begin(master: CardMaster, sale: Sale, wish: Wish = {}) {
  const registration = buildCardRegistrationRequest({
    cardId: master.id,
    masterId: master.id,
    personId: MIRA,
    cardMaster: master,
    mode: 'issued',
    trigger: 'test',
  });
  const ended = sell(sale, (result) => ends.push(welcomeBoughtCards(result, { registration, ...wish })));
  await until(() => payments.requests.length > 0);
  return { ended };
}

async function giftSale(quantity: number): Promise<[CardMaster, Sale]> {
  const master = await masterOf('pixelyard');
  const denomination = buildDenominations(master).at(-1);
  if (!denomination) throw new Error('nothing to buy');
  return [master, prepareGiftCardOrder(master, MIRA, [{ denomination, quantity }])];
}

const ids = (result: { syncData: unknown }): unknown[] => [result.syncData].flat().map((row) => Object(row).id);

it('announces, accepts and opens what was paid for, at the price of the day', async () => {
  const opened = jest.fn();
  releases.push(
    globalEventEmitter.on(Events.NAVIGATION_REQUESTED, (data) => opened(getValue(data, 'params.params.params'))),
  );
  const { ended } = await begin(...(await giftSale(2)));
  expect(payments.request.order.display).toMatchObject({ totalPrice: 180, currency: 'SGD' });
  const result = await payments.charge();
  const [first, second] = ids(result);
  // As long as the sheet says that it is paid, nothing covers it.
  expect(told).toEqual([]);
  payments.close({ status: 'success', result });
  expect(await ended).toBe('success');
  expect(told).toEqual([
    [Events.CARD_CREATED, first],
    [Events.CARD_CREATED, second],
    [Events.NAVIGATION_REQUESTED, first],
  ]);
  expect(accepted.mock.calls).toEqual([[first], [second]]);
  // Its page has a face before the record comes.
  expect(opened.mock.calls).toMatchObject([
    [{ cardName: 'Pixelyard', balance: 100, balanceCurrency: 'SGD', source: { uri: expect.any(String) } }],
  ]);
});

it.each(['cancelled', 'failed'] as const)('announces nothing after "%s"', async (status) => {
  const { ended } = await begin(...(await giftSale(1)));
  payments.close({ status });
  expect([await ended, told, ends]).toEqual([status, [], []]);
});

it('asks a new member to register, and opens the card of one who renews', async () => {
  const master = await masterOf('lanternhall');
  const [pricing = {}] = getCardMasterPricings(master);
  const order = { master, personId: MIRA, pricing };
  const joining = preparePayToJoinOrder({ ...order, membershipStatus: 'join', pricingName: 'join' });
  const joined = await begin(master, joining, { needsRegistration: true });
  await payments.succeed();
  await joined.ended;
  const [[event, cardId] = []] = told.splice(0);
  expect(event).toBe(Events.CARD_REGISTRATION_REQUESTED);
  expect(cardId).not.toBe(master.id);
  // Whoever leaves the form has the card all the same.
  expect(accepted.mock.calls).toEqual([[cardId]]);

  const card = { ...order, targetCardId: String(cardId) };
  const ending = { flow: { steps: ['done'], at: 0 }, endTime: new Date(Date.now() + 864e5).toISOString() };
  app.backend.records.put({ id: card.targetCardId, _model: 'card', ...ending }, MIRA);
  payments.requests.splice(0);
  const renewal = preparePayToJoinOrder({ ...card, membershipStatus: 'renew', pricingName: 'renew' });
  const renewed = await begin(master, renewal, { targetCardId: card.targetCardId });
  await payments.succeed();
  await renewed.ended;
  expect(told.at(-1)).toEqual([Events.NAVIGATION_REQUESTED, cardId]);
  expect(accepted).toHaveBeenCalledTimes(1);
});

it('never takes the program for the card when the reply names none', async () => {
  const [master, sale] = await giftSale(1);
  const { ended } = await begin(master, sale);
  await payments.charge();
  payments.close({ status: 'success', result: {} });
  await ended;
  expect([ends, told]).toEqual([['missing'], []]);
  // The card comes all the same.
  await until(() => app.database.objects('Card').filtered('masterId == $0', master.id).length > 1);

  payments.requests.splice(0);
  const renewed = await begin(master, sale, { targetCardId: 'mine' });
  payments.close({ status: 'success', result: { syncData: [{ id: 'wallet', masterId: 'another program' }] } });
  await renewed.ended;
  expect(told).toEqual([[Events.NAVIGATION_REQUESTED, 'mine']]);
});

it('does nothing for whoever has signed in meanwhile', async () => {
  const { ended } = await begin(...(await giftSale(1)));
  const result = await payments.charge();
  clearPartyServices();
  payments.close({ status: 'success', result });
  expect([await ended, told]).toEqual(['success', []]);
});

it('activates a card that costs nothing where nobody can pay', async () => {
  payments.methods = [];
  const { records } = app.backend;
  const master = records.find('cardmaster', masterId('lanternhall'))?.row;
  const [pricing] = getCardMasterPricings((await masterOf('lanternhall')) as never);
  const free = { ...pricing, price: { value: 0, currency: 'SGD' }, unitPrice: 0 };
  records.put({ ...master, commerce: { pricings: [free] } } as never, null);
  const sent = { masterId: masterId('lanternhall'), personId: MIRA, flow: { steps: ['payment', 'done'], at: 0 } };
  records.put({ id: 'sent', _model: 'card', state: 'pending', ...sent }, MIRA);
  for (const model of ['CardMaster', 'Card'] as const) await getSyncEngine().sync(model);
  const orderService = new OrderService({ remoteService: app.service } as never);
  setPartyServices({ ...getPartyServices(), orderService } as PartyServices);

  const person = { id: MIRA, phoneList: [], emailList: [] } as unknown as Person;
  await payForCard('sent', await masterOf('lanternhall'), person);
  expect((await getPartyServices().cardService.getCard('sent'))?.flow).toEqual({ steps: ['payment', 'done'], at: 1 });
  expect(payments.requests).toEqual([]);
});

it('opens no sheet without a way to pay', async () => {
  payments.methods = [];
  const [, sale] = await giftSale(1);
  await expect(sell(sale, jest.fn())).rejects.toThrow('No payment methods available');
  expect(payments.requests).toEqual([]);
});
