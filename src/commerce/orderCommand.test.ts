import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, PERSON_ID, type TestWallet } from '@/actions/testing/wallet';
import { Events } from '@/core/events/catalogue';
import { clearPartyServices, type PartyServices, setPartyServices } from '@/core/services';
import type { PlainObject } from '@/core/util/objects';
import { OrderActionCommand, resolveCardIdFromOrderAtData } from './orderCommand';

const mockAsk = jest.fn();
// Shows a sheet, which plain Node can't.
jest.mock('./bagScreen/order/OrderSheet', () => ({ showOrderSheet: (request: unknown) => mockAsk(request) }));

const show = jest.fn();
const submitOrder = jest.fn(async () => ({}));
const submit = jest.fn();
const leave = jest.fn();
const call = jest.fn(async () => ({}));
const checkIn = jest.fn(async () => ({ success: true, errors: [] }));
const offer = {
  id: 'off',
  masterId: 'club',
  images: [],
  discount: { id: 'd', kind: 'fixed', value: 4, targetType: 'item', targetSelection: 'all', currency: 'SGD' },
};

let wallet: TestWallet;
let command: OrderActionCommand;

beforeEach(async () => {
  jest.clearAllMocks();
  show.mockResolvedValue({ status: 'success', result: { success: true, status: 'completed' } });
  mockAsk.mockImplementation(({ onConfirm }) => onConfirm().then(() => 'success'));
  wallet = await openWallet();
  const commerce = {
    pricings: [
      { name: 'join', unitPrice: 30 },
      { name: 'gift', unitPrice: 0 },
    ],
  };
  const master = wallet.addMaster('club', { name: 'Club', payments: { currency: { code: 'SGD' } }, commerce });
  wallet.addCard('card', 'club', { personId: PERSON_ID });
  const services = {
    ...wallet.services,
    bagService: { getCurrentBag: async () => null },
    offerRepository: { findValidDiscountOffers: async () => [{ ...offer, id: 'other', masterId: 'other' }, offer] },
    openOrders: { submit: (note: PlainObject, work: () => unknown) => submit(note) ?? work(), leave },
    orderService: { submitOrder, keepOrder: async () => undefined },
    placeListService: { getPlacesForCard: async () => [wallet.addPlace('cafe')] },
    paymentService: { getAvailableMethods: async () => [] },
    paymentSheet: { show },
    remoteService: { call },
    spotSessionManager: { checkIn, getActiveSession: async () => undefined },
  };
  setPartyServices({ cardMasterRepository: { findById: async () => master } } as unknown as PartyServices);
  command = new OrderActionCommand(() => services as never);
});
afterEach(clearPartyServices);

const run = (action: string, data: PlainObject) => runCommand(command, action, data, { cardId: 'card' });

it.each([
  { data: { cardId: 'c9', cardMasterIds: ['club'] }, id: 'c9', means: 'the card that it names' },
  { data: { cardId: '{{card.id}}', cardMasterIds: ['club', 'x'] }, id: 'card', means: 'the card of its program' },
  { data: { cardMasterIds: ['x'], nav: [{ card: { id: 'c9' } }] }, id: 'c9', means: 'the card that it leads to' },
  { data: { nav: [{ card: { id: 'c9', masterId: 'x' } }] }, id: undefined, means: 'no card of a program without one' },
  { data: {}, id: undefined, means: 'none' },
])('a code at a table means $means', async ({ data, id }) => {
  expect(await resolveCardIdFromOrderAtData(data, wallet.services.cardRepository)).toBe(id);
});

it('has the person choose a store', async () => {
  expect(await run('store', { category: 'café', options: { title: 'Here' } })).toMatchObject({
    data: { placeCount: 1 },
  });
  const options = { backgroundColor: '#FFFFFF', title: 'Here' };
  const [asked] = wallet.heard(Events.WIDGET_STORE_SELECTOR_SHOW);
  expect(asked).toMatchObject({
    category: 'café',
    options,
    places: [{ id: 'cafe' }],
    cardId: 'card',
    masterId: 'club',
  });
});

it('sells a membership at the price of its tier, and gives away what is free', async () => {
  expect(await run('card', {})).toMatchObject({ data: { status: 'committed', totalPrice: 30 } });
  expect(await run('card', { pricingName: 'gift' })).toMatchObject({ data: { status: 'created_without_payment' } });
  expect([show.mock.calls.length, submitOrder.mock.calls.length]).toEqual([1, 1]);
  await expect(run('card', { pricingName: 'none' })).rejects.toThrow('"none" not found');
});

it('sells at the price and in the number that a link names', async () => {
  expect(await run('card', { pricing: '12.5', quantity: '2' })).toMatchObject({ data: { totalPrice: 25 } });
  const items = JSON.stringify([{ title: 'Towel', unitPrice: '10', quantity: '3' }]);
  expect(await run('products', { items })).toMatchObject({ data: { totalPrice: 30, itemCount: 1 } });
});

it('asks before it orders for free, unless the brand’s own page has', async () => {
  mockAsk.mockResolvedValueOnce('cancelled');
  expect(await run('card', { pricing: 0 })).toMatchObject({ success: true, data: { status: 'cancelled' } });
  expect(submitOrder).not.toHaveBeenCalled();
  const free = { withoutPayment: true, items: [{ title: 'Towel', unitPrice: 10 }], discounts: [{ offerId: 'off' }] };
  const ofPage = (page: string) => runCommand(command, 'products', free, { cardId: 'card', asker: { page } });
  expect(await ofPage('club')).toMatchObject({ data: { status: 'created_without_payment', totalPrice: 6 } });
  // Nobody else uses the offer up where nothing is paid.
  expect(submit.mock.calls).toMatchObject([[{ total: 6, offerIds: ['off'] }]]);
  expect(await ofPage('stranger')).toMatchObject({ success: false });
  expect([mockAsk.mock.calls.length, submitOrder.mock.calls.length]).toEqual([1, 1]);
  // A printed code that claims to be that page has shown nothing.
  await runCommand(command, 'products', free, { cardId: 'card', asker: { page: 'club', open: 'code' } });
  expect(mockAsk).toHaveBeenCalledTimes(2);
  // That is for orders that wait for their money.
  expect(wallet.heard(Events.ORDER_CREATED)).toEqual([]);
});

it('lets the person leave an order that takes long, and has them told how it ends', async () => {
  submit.mockReturnValueOnce(new Promise(() => undefined));
  mockAsk.mockImplementationOnce(async ({ onConfirm }) => {
    void onConfirm();
    return 'left';
  });
  expect(await run('card', { pricing: 0 })).toMatchObject({ success: true, data: { status: 'left' } });
  expect(leave.mock.calls).toEqual([[submit.mock.calls[0]?.[0].orderId]]);
});

it.each([
  ['card', {}],
  ['products', { items: [{ title: 'Towel', unitPrice: 10 }] }],
])('sells once what a page’s button was tapped twice for: %s', async (action, data) => {
  const taps = await Promise.all([run(action, data), run(action, data)]);
  expect(taps[1]).toEqual(taps[0]);
  expect(show).toHaveBeenCalledTimes(1);
  await run(action, data);
  expect(show).toHaveBeenCalledTimes(2);
});

it('takes the offers that an action names off what is ordered', async () => {
  const items = [{ title: 'Towel', unitPrice: 10, quantity: 2 }];
  await run('products', { items });
  await run('products', { items, discounts: [{ offerId: 'off' }] });
  const [full, reduced] = show.mock.calls.map(([{ order }]) => order.payload.order);
  expect(full.totalPrice).toBe(20);
  expect(reduced.totalPrice).toBe(16);
  await expect(run('products', { items, bagId: 'b' })).rejects.toThrow('bagless');
});

it.each([
  [{ status: 'success', result: { success: true, status: 'processing' } }, 'pending_payment'],
  [{ status: 'failed', result: { success: false } }, 'failed'],
  [{ status: 'cancelled' }, 'cancelled'],
])('answers what became of it: %j', async (outcome, status) => {
  show.mockResolvedValue(outcome);
  expect(await run('card', {})).toMatchObject({ data: { status } });
});

it('checks people in where the code is, and shows their card', async () => {
  const spot = { placeId: 'cafe', name: 'Table 4' };
  const answer = await run('at', { spot, nav: [{ card: { id: 'card' } }, { bag: {} }] });
  expect(answer).toMatchObject({ data: { spot: { placeId: 'cafe', ttl: 30 }, navigated: true } });
  expect(checkIn).toHaveBeenCalledWith(expect.objectContaining(spot), expect.objectContaining({ cardId: 'card' }));
  const heard = wallet.heard(Events.NAVIGATION_REQUESTED);
  expect(heard).toMatchObject([{ route: 'CardDetail', params: { cardId: 'card', widgetKey: 'bag' } }]);
  // Somebody who scans a code has to hear that it didn't work.
  checkIn.mockResolvedValue({ success: false, errors: [] });
  expect(await run('at', { spot, to: 'bag' })).toMatchObject({ success: true });
  expect(wallet.heard(Events.UI_TOAST_SHOW)).toHaveLength(1);
  await expect(run('at', { spot })).rejects.toThrow('refused');
});
