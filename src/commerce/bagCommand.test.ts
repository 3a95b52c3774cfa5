import type { Asker } from '@/actions/asker';
import { runCommand } from '@/actions/testing/runCommand';
import { openWallet, type TestWallet } from '@/actions/testing/wallet';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { getValue, type PlainObject } from '@/core/util/objects';
import { SpotDataParser } from '@/location/spots/spotData';
import { BagsInMemory } from '@/shared/bag/testing/bagsInMemory';
import { BagActionCommand } from './bagCommand';

let wallet: TestWallet;
let bags: BagsInMemory;
let command: BagActionCommand;
const remoteService = { call: jest.fn() };
const spots = { checkIn: jest.fn(), getActiveSession: jest.fn(), getShiftSession: () => null };

beforeAll(() => globalI18nManager.init());
beforeEach(async () => {
  wallet = await openWallet();
  wallet.addMaster('cafe', { tenant: { code: 'cups' } });
  wallet.addCard('c1', 'cafe');
  bags = new BagsInMemory();
  remoteService.call.mockReset();
  spots.checkIn.mockReset().mockResolvedValue({ success: true, errors: [] });
  spots.getActiveSession.mockReset().mockResolvedValue(undefined);
  const services = {
    ...wallet.services,
    cardRepository: { ...wallet.services.cardRepository, findEffectiveCardByMerchantId: async () => null },
    bagService: bags,
    spotSessionManager: spots,
    remoteService,
  };
  command = new BagActionCommand(() => services);
});

const run = (action: string, data: PlainObject = {}) => runCommand(command, action, data, { cardId: 'c1' });
const option = (key: string, ...titles: string[]) => ({
  key,
  values: [...titles.map((title) => ({ title, selected: true })), { title: 'not wanted' }],
});
const coffee = (configurations: unknown[]) => ({ id: 'x', sku: 'S1', title: 'Coffee', price: 4, configurations });
const linesOf = async () =>
  ((await bags.getBagByName('c1', 'default'))?.items ?? []).map(({ id, quantity }) => `${quantity} ${id}`);

it.each([
  {
    why: 'equal choices count together',
    configurations: [
      { options: [option('size', 'L')] },
      { options: [option('size', 'L')], quantity: 2 },
      { options: [option('size', 'M')] },
    ],
    lines: ['3 S1-0', '1 S1-1'],
  },
  {
    why: 'all that was chosen counts, not only the first',
    configurations: [
      { options: [option('topping', 'cheese', 'ham')] },
      { options: [option('topping', 'cheese', 'olives')] },
    ],
    lines: ['1 S1-0', '1 S1-1'],
  },
  { why: 'one choice keeps the id', configurations: [{ options: [option('size', 'L')] }], lines: ['1 x'] },
])('makes a line for each choice: $why', async ({ configurations, lines }) => {
  expect((await run('additems', { items: [coffee(configurations)] })).success).toBe(true);
  expect(await linesOf()).toEqual(lines);
});

it('shows a bag when the first thing comes in', async () => {
  // Links have nothing but texts.
  for (const id of ['tea', 'cake']) await run('additems', { items: [{ id, title: id, price: 1 }], guest: 'true' });
  const params = { cardId: 'c1', guest: true };
  expect(wallet.heard(Events.NAVIGATION_REQUESTED)).toMatchObject([{ route: 'BagScreen', params }]);
});

it('marks what a code or a link has put there, whatever that says of itself', async () => {
  const add = (id: string, asker: Asker) =>
    runCommand(command, 'additems', { items: [{ id, title: id, price: 1, saidBy: 'link' }] }, { cardId: 'c1', asker });
  await add('poster', { open: 'code' });
  await add('menu', { page: 'cafe' });
  const { items = [] } = (await bags.getBagByName('c1', 'default')) ?? {};
  expect(items.map((item) => getValue(item, 'saidBy'))).toEqual(['code', undefined]);
});

it.each([
  [{ variantId: 5, title: 'A', price: 1 }, 'Item id is required'],
  [{ id: 'a', price: 1 }, 'Item title is required'],
  [{ id: 'a', title: 'A' }, 'Either price or unitPrice must be provided'],
])('refuses %j', async (item, message) => {
  await expect(run('additems', { items: [item] })).rejects.toMatchObject({ code: 'validation_error', message });
});

it('checks the person in at the table whose code fills the bag, and leaves them there', async () => {
  const add = (location: PlainObject) =>
    run('additems', { items: [{ id: 'a', title: 'A', price: 1 }], through: { location } });
  await add({ placeId: 'cafe', type: 'dinein' });
  const [[spot, options] = []] = spots.checkIn.mock.calls;
  expect(SpotDataParser.parseSpotData(spot)).toMatchObject({ valid: true, spotData: { placeId: 'cafe' } });
  expect(options).toMatchObject({ cardId: 'c1', fulfillments: ['dinein'] });

  spots.getActiveSession.mockResolvedValue({ placeId: 'cafe' });
  await add({ placeId: 'cafe', type: 'dinein' });
  expect(spots.checkIn).toHaveBeenCalledTimes(1);
});

it('takes only what belongs to an item, whatever else it is sent', async () => {
  const item = JSON.parse('{"id":"a","title":"A","price":1,"__proto__":{"sku":"S"},"constructor":"C"}');
  expect((await run('additems', { items: [item] })).success).toBe(true);
  const [line] = (await bags.getBagByName('c1', 'default'))?.items ?? [];
  expect(Object.keys(line ?? {})).not.toContain('constructor');
});

describe('with a bag', () => {
  const line = (id: string, more: PlainObject = {}) => ({ id, quantity: 1, ...more });
  beforeEach(() => bags.put('c1', { name: 'default', items: [line('a'), line('b', { sku: 'B' }), line('c')] }));

  it('changes and removes what it finds, each once', async () => {
    const updates = { a: { quantity: 0 }, b: { quantity: 3 }, nothing: { quantity: 1 } };
    expect((await run('updateitems', { updates })).data).toMatchObject({ itemsUpdated: 2 });
    expect(await linesOf()).toEqual(['3 b', '1 c']);
    expect((await run('removeitems', { itemIds: ['B', 'b', 'nothing'] })).data).toMatchObject({ itemsRemoved: 1 });
    expect(await linesOf()).toEqual(['1 c']);
  });

  it('says why it can change nothing during a checkout', async () => {
    bags.locked.add('default');
    const { success, error } = await run('removeitems', { itemIds: ['a'] });
    expect([success, error?.code]).toEqual([false, 'execution_failed']);
    expect(error?.message).toContain('Cannot modify bag during checkout');
  });

  it('goes on without a check-in that is refused', async () => {
    wallet.addPlace('p');
    spots.checkIn.mockResolvedValueOnce({ success: false, errors: [] });
    const { success, data } = await run('checkin', { spot: { placeId: 'p' }, type: 'dinein' });
    expect([success, data]).toMatchObject([true, { bag: { name: 'default' } }]);
    expect(spots.checkIn.mock.calls).toMatchObject([[{ placeId: 'p' }, { cardId: 'c1', fulfillments: ['dinein'] }]]);
  });
});

it('loads items for the brand of the card, and none for another place than where the person is', async () => {
  remoteService.call.mockResolvedValue([{ id: 'a', title: 'A', price: 1 }]);
  const data = { url: 'https://shop.test/menu', cardId: 'other', fulfillment: { type: 'dinein' } };
  expect((await run('from', data)).data).toMatchObject({ itemsLoaded: 1 });
  const body = { url: 'https://shop.test/menu', cardId: 'c1' };
  expect(remoteService.call.mock.calls).toEqual([['Bags', 'from', body, { card: { id: 'c1' }, tenant: 'cups' }]]);

  spots.getActiveSession.mockResolvedValue({ placeId: 'here', fulfillments: ['pickup'] });
  await expect(run('from', data)).rejects.toMatchObject({ code: 'validation_error' });
  expect(remoteService.call).toHaveBeenCalledTimes(1);
});

it('makes a bag the current one, whether or not there is one of the name', async () => {
  bags.put('c1', { name: 'a', items: [{ id: 'tea' }] });
  expect((await run('use', { bag: 'b' })).data).toEqual({ name: 'b' });
  expect((await run('use', { bag: 'a' })).data).toMatchObject({ name: 'a', items: [{ id: 'tea' }] });
  expect((await bags.getCurrentBag('c1'))?.name).toBe('a');
});

it('leaves paying to the bag itself', async () => {
  expect((await run('checkout')).error).toMatchObject({ code: 'action_invalid' });
});
