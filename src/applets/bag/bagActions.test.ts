import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getValue, type PlainObject } from '@/core/util/objects';
import type { ProductChoice } from '@/shared/bag/productConfigurator';
import { BagsInMemory } from '@/shared/bag/testing/bagsInMemory';
import type { PageScope } from '../bridge/pageScope';
import { addItems, configItems, openBag, removeItems, updateItems } from './bagActions';

const MILK = [{ name: 'Milk' }];
const coffee = (more: PlainObject = {}) => ({ sku: 'flatwhite', title: 'Flat white', unitPrice: 5.4, ...more });

let bags: BagsInMemory;
let bus: OrvikEventEmitter;
/** What the person chooses, each time that they are asked. */
let wishes: Array<readonly ProductChoice[]>;

const scope = (widgetParam: PlainObject = {}) =>
  ({
    services: {
      bagService: bags,
      eventEmitter: bus,
      productConfigurator: { configure: async () => wishes.shift() ?? [] },
    },
    context: { cardId: 'c1' },
    instanceId: 'page',
    widgetKey: 'order',
    widgetParam: { bag: { name: 'counter' }, ...widgetParam },
  }) as unknown as PageScope;

const lines = async () =>
  (await bags.getBagByName('c1', 'counter'))?.items.map(({ sku, quantity, options }) => [sku, quantity, options]);

beforeEach(() => {
  bags = new BagsInMemory();
  bus = new OrvikEventEmitter();
  wishes = [];
});

it('makes a line of each way in which the person wants something', async () => {
  wishes = [
    [
      { options: [{ milk: 'oat' }], quantity: 2 },
      { options: [{ milk: 'cow' }], quantity: 1 },
    ],
  ];
  const items = [
    coffee({ options: MILK, id: 'x', price: 5.4 }),
    { sku: 'bun', quantity: 3 },
    coffee({ options: MILK }),
  ];
  expect(await addItems({ items }, scope())).toMatchObject({ success: true, bag: { name: 'counter' } });
  expect(await lines()).toEqual([
    ['flatwhite', 2, [{ milk: 'oat' }]],
    ['flatwhite', 1, [{ milk: 'cow' }]],
    ['bun', 3, undefined],
  ]);
});

it("puts a bag under the widget's policy once, and says to whom a sale is owed", async () => {
  const widget = scope({ bag: { name: 'counter', policy: { channel: 'orvik' } }, attributedTo: { name: 'Ana' } });
  const through = { location: { placeId: 'pl1' }, type: 'forged' };
  for (const _ of [1, 2]) await addItems({ items: [coffee()], through }, widget);
  expect(bags.calls.filter(([name]) => name === 'applyPolicyToBag')).toHaveLength(1);
  expect(bags.calls.at(-1)?.[2]).toEqual({
    through: {
      type: 'orvik',
      source: 'orvik',
      format: 'order',
      attributedTo: { type: 'order', name: 'Ana' },
      location: { placeId: 'pl1' },
    },
  });
});

it('changes and removes what the page names, and passes over what is not there', async () => {
  bags.put('c1', {
    name: 'counter',
    items: [
      { id: 'a', sku: 'bun', quantity: 1 },
      { id: 'b', sku: 'rye' },
    ],
  });
  await updateItems({ updates: { bun: { quantity: 3 }, gone: { quantity: 1 } } }, scope());
  await updateItems({ items: [{ id: 'b', quantity: 2 }] }, scope());
  expect(await lines()).toEqual([
    ['bun', 3, undefined],
    ['rye', 2, undefined],
  ]);
  await removeItems({ itemIds: ['a', 'bun', 'gone'] }, scope());
  expect(await lines()).toEqual([['rye', 2, undefined]]);
});

it('makes no bag for nothing, and opens one that is not there as none', async () => {
  expect(await configItems({ items: [] }, scope())).toEqual({ success: true, bag: null });
  await expect(addItems({ items: [] }, scope())).rejects.toThrow('Items must be a non-empty array');
  const requests: unknown[] = [];
  bus.on<string>(Events.NAVIGATION_REQUESTED, (request) => requests.push(request));
  await openBag({ guest: true }, scope());
  expect(requests).toMatchObject([{ route: 'BagScreen', params: { bagName: 'counter', guest: true } }]);
  expect(getValue(requests[0], 'metadata.bag')).toBeNull();
  expect(await lines()).toBeUndefined();
});
