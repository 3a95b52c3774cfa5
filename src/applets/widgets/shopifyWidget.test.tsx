import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getText, type PlainObject } from '@/core/util/objects';
import type { Place } from '@/data/records/places/place';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { BagsInMemory } from '@/shared/bag/testing/bagsInMemory';
import type { WidgetContext, WidgetDefinition } from '@/widgets/types';
import { consumeLaunch } from '../page/launches';
import type { AppletWidgetServices } from './appletWidget';
import { ShopifyWidget } from './shopifyWidget';

const HEARD = [
  Events.NAVIGATION_REQUESTED,
  Events.UI_MODAL_SHOW,
  Events.WIDGET_STORE_SELECTOR_SHOW,
  Events.WIDGET_SSO_WEBVIEW_OPEN,
  Events.WIDGET_CLOSED,
  Events.WIDGET_STORE_SELECTOR_SELECT,
  Events.COMMERCE_FULFILLMENT_SET,
];
const SHOP = 'https://shop.test/{{place.id}}';
const HARBOUR = { id: 'harbour', name: 'Harbour', external: { crm: { storeId: 's7' } } };

async function build(param: PlainObject, more: PlainObject = {}, choice: PlainObject | null = HARBOUR) {
  const bus = new OrvikEventEmitter();
  const heard = new Map<string, unknown[]>();
  for (const event of HEARD)
    bus.on<string>(event, (data: unknown) => heard.set(event, [...(heard.get(event) ?? []), data]));
  bus.on(Events.NAVIGATION_REQUESTED, (request) => consumeLaunch(getText(request, 'params.launchId') ?? ''));
  bus.on(Events.WIDGET_STORE_SELECTOR_SHOW, ({ onSelect, onCancel }) => {
    if (choice) onSelect?.(choice as unknown as Place);
    else onCancel?.();
  });

  const bags = new BagsInMemory();
  const services = {
    eventEmitter: bus,
    settingsService: { getAppSettings: () => undefined },
    bagService: bags,
    widgetDataRepository: { findByKeyAndCardId: async () => null },
    cardMasterRepository: { findById: async () => null },
  };
  const requires = { permissions: [], cardMasterIds: [] };
  const definition = {
    id: 'c1:shop',
    kind: 'shopify',
    key: 'shop',
    label: 'Shop {{place.name}}',
    param: { uri: SHOP, ...param },
    requires,
  };
  const context = { cardId: 'c1', personId: 'anna', card: { id: 'c1' }, cardMaster: { id: 'm1' }, ...more };
  const widget = new ShopifyWidget(
    definition as unknown as WidgetDefinition,
    context as unknown as WidgetContext,
    services as unknown as AppletWidgetServices,
  );
  await widget.initialize();
  return { widget, bus, bags, heard: (event: string) => heard.get(event) ?? [] };
}

it('opens the page of the store that was chosen, which the card calls as everywhere else', async () => {
  const cardMaster = { id: 'm1', widgets: [{ kind: 'place', param: { category: 'kitchen' } }] };
  const { widget, heard } = await build({ storeSelector: { category: 'shop', types: ['pickup'] } }, { cardMaster });
  await widget.onPress();
  expect(heard(Events.WIDGET_STORE_SELECTOR_SHOW)).toMatchObject([{ category: 'kitchen', plural: 'places' }]);
  expect(heard(Events.WIDGET_STORE_SELECTOR_SELECT)).toMatchObject([{ placeId: 's7', placeName: 'Harbour' }]);
  expect(heard(Events.COMMERCE_FULFILLMENT_SET)).toMatchObject([{ placeId: 's7', name: 'Harbour', types: ['pickup'] }]);
  const params = { url: 'https://shop.test/harbour', bagName: 'default' };
  expect(heard(Events.NAVIGATION_REQUESTED)).toMatchObject([{ route: 'AppletScreen', params }]);
});

it.each(['screen', 'bottomModal'])(
  'is called after the store until the shop is closed on its %s',
  async (appletHost) => {
    const { widget, bus, heard } = await build(
      { storeSelector: {}, appletHost },
      { place: { id: 'hall', name: 'Hall' } },
    );
    expect(widget.label).toBe('Shop Hall');
    await widget.onPress();
    expect(widget.label).toBe('Shop Harbour');
    const [sheet] = heard(Events.UI_MODAL_SHOW) as { onResult(): void }[];
    if (sheet) sheet.onResult();
    else bus.emit(Events.WIDGET_CLOSED, { sourceWidgetId: widget.id });
    expect([widget.label, widget.address]).toEqual(['Shop Hall', 'https://shop.test/hall']);
  },
);

it('opens nothing when no store was chosen', async () => {
  const { widget, heard } = await build({ storeSelector: {} }, {}, null);
  await widget.onPress();
  expect([heard(Events.NAVIGATION_REQUESTED), heard(Events.WIDGET_CLOSED).length]).toEqual([[], 1]);
});

it.each([
  { why: 'of another store', location: { placeId: 'hill' }, count: 0 },
  { why: 'of this store', location: { placeId: 's7' }, count: 1 },
  { why: "of this store by the app's own id", location: { placeId: 'harbour' }, count: 1 },
  { why: 'of no store', location: undefined, count: 1 },
])('keeps in the bag $count things that were put there for a visit $why', async ({ location, count }) => {
  const { widget, bags } = await build({ storeSelector: {} });
  bags.put('c1', { name: 'default', items: [{ id: 'a' }], through: { location } });
  await widget.onPress();
  expect((await bags.getBagByName('c1', 'default'))?.items).toHaveLength(count);
});

it('keeps what is in the bag when the shop cannot be reached', async () => {
  const { widget, bags, heard } = await build({ storeSelector: {} });
  bags.put('c1', { name: 'default', items: [{ id: 'a' }], through: { location: { placeId: 'hill' } } });
  jest.spyOn(NetworkMonitor, 'isNetworkAvailable').mockReturnValueOnce(false);
  await widget.onPress();
  expect(heard(Events.WIDGET_STORE_SELECTOR_SHOW)).toEqual([]);
  expect((await bags.getBagByName('c1', 'default'))?.items).toHaveLength(1);
});

it('signs the person in while the shop opens, with their name as a text only', async () => {
  const sso = { uri: 'https://shop.test/login', script: { login: "type('{{person.givenName}}')" } };
  const person = { givenName: "O'Brien" };
  const { widget, bus, heard } = await build({ uri: 'https://shop.test', sso }, { person });
  await widget.onPress();
  const [request] = heard(Events.WIDGET_SSO_WEBVIEW_OPEN);
  expect(request).toMatchObject({ injectJS: "type('O\\'Brien')", successUri: 'https://shop.test', timeout: 5000 });
  expect(heard(Events.NAVIGATION_REQUESTED)).toHaveLength(1);
  bus.emit(Events.WIDGET_SSO_SUCCESS, { widgetId: widget.id });
});
