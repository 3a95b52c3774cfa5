import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import { until } from '@/core/testing/until';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { Person } from '@/data/records/person/person';
import { standIns } from '@/platform/standIns';
import { PlayedPayments } from '../testing/payments';
import { getCardStepPrice, payForCard } from './cardStepPayment';

const program = (more: object = {}) =>
  ({ id: 'm', name: 'Club', merchantId: 'shop', payments: { currency: { code: 'SGD' } }, ...more }) as CardMaster;
const PRICED = program({ commerce: { pricings: [], commerce: { pricings: [{ name: 'entry', unitPrice: 12 }, {}] } } });
const MIRA = { id: 'mira', givenName: 'Mira', familyName: '', phoneList: [], emailList: [{ address: 'm@x' }] };
const mira = MIRA as unknown as Person;

let payments: PlayedPayments;
const toast = jest.fn();
const onPaid = jest.fn();
let release: () => void;

beforeAll(() => globalI18nManager.init());
beforeEach(() => {
  payments = new PlayedPayments(async () => ({ syncData: [] }));
  const cardRepository = { findById: async () => null, findByMasterId: async () => [] };
  const services = { cardPayments: payments, cardRepository } as unknown;
  setPartyServices(services as PartyServices);
  release = globalEventEmitter.on(Events.UI_TOAST_SHOW, toast);
});
afterEach(() => {
  release();
  clearPartyServices();
  standIns.reset();
  jest.clearAllMocks();
});

it('orders the card itself at the first price of its program', async () => {
  const paying = payForCard('card', PRICED, mira, onPaid);
  await until(() => payments.requests.length > 0);
  const { order, context } = payments.request;
  expect(order.payload).toMatchObject({
    order: { cardId: 'card', totalPrice: 12, currency: 'SGD', fulfillment: { recipient: { name: 'Mira', phone: '' } } },
    options: { cardId: 'card' },
  });
  expect(order.payload.order.items).toMatchObject([{ title: 'Club', sku: 'entry', cardId: 'card' }]);
  expect(context).toMatchObject({ payerCardId: 'card', merchantIds: ['shop'], brandName: 'Club' });
  await payments.succeed();
  await paying;
  expect([onPaid, toast].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

it.each([
  [/No pricing information/, program(), mira],
  [/sign in/, PRICED, null],
  [/isn't set up/, { ...PRICED, payments: null }, mira],
])('says why nothing can be paid: %s', async (reason, master, person) => {
  const paying = payForCard('card', master, person, onPaid);
  await until(() => standIns.shownAlerts.length > 0);
  expect(standIns.shownAlerts[0]?.message).toMatch(reason);
  standIns.pressAlertButton('OK');
  await paying;
  expect([payments.requests, onPaid.mock.calls]).toEqual([[], []]);
});

it('knows no price without a currency, and shows one of nothing', () => {
  expect(getCardStepPrice(program({ payments: null }))).toEqual({ totalPrice: 0, currency: undefined });
  expect(getCardStepPrice(program())).toEqual({ totalPrice: 0, currency: 'SGD' });
});
