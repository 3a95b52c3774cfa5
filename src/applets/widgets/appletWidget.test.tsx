import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { until } from '@/core/testing/until';
import { getText, getValue, type PlainObject } from '@/core/util/objects';
import { createWidgetDataRepositoryService } from '@/data/repositories/widgetData';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import { BagsInMemory } from '@/shared/bag/testing/bagsInMemory';
import type { WidgetContext, WidgetDefinition } from '@/widgets/types';
import { getAppBridge } from '../bridge/registry';
import { consumeLaunch } from '../page/launches';
import { AppletWidget, type AppletWidgetServices } from './appletWidget';

const HTML = 'https://brand.test/applets/counter/1/index.html';
const THIS_VERSION = '/caches/programs/m1/applets/counter/html/en/1-index.html';

let bus: OrvikEventEmitter;
let bags: BagsInMemory;
let record: PlainObject | null;
let repository: object | undefined;
let page: string | null;
let fetched: number;
let missing: string;
let requests: PlainObject[];

const build = (
  param: PlainObject = {},
  body: PlainObject = { html: HTML },
  bag?: PlainObject,
  config?: PlainObject,
) => {
  const services = {
    eventEmitter: bus,
    settingsService: { getAppSettings: () => ({ userAgent: 'Orvik', incognito: true }) },
    cardMasterRepository: { findById: async () => null },
    widgetDataRepository: repository ?? { findByKeyAndCardId: async () => record, save: async () => undefined },
    bagService: bags,
    permissionRepository: { requestPermission: async () => true },
    appletResourceService: {
      findPage: async () => page,
      hasCompleteSlice: async () => !missing,
      hasScripts: async () => missing !== 'a script',
      fetchResources: async () => {
        fetched += 1;
        page = THIS_VERSION;
      },
    },
  };
  const requires = { network: false, permissions: [], cardMasterIds: [], acl: false, activeMembership: false };
  const applet = { key: 'counter', version: '1', body };
  const definition = {
    id: 'c1:order',
    kind: 'applet',
    key: 'order',
    label: 'Order',
    order: 0,
    visible: true,
    steps: [],
    regions: [],
    param,
    applet,
    requires,
    config,
  };
  const context = {
    cardId: 'c1',
    personId: 'p1',
    card: { id: 'c1' },
    cardMaster: { id: 'm1', widgets: [] },
    acl: [],
    getSiblingWidget: (kind: string) => (kind === 'bag' && bag ? { param: bag } : undefined),
  };
  return new AppletWidget(
    definition as unknown as WidgetDefinition,
    context as unknown as WidgetContext,
    services as unknown as AppletWidgetServices,
  );
};

beforeEach(() => {
  bus = new OrvikEventEmitter();
  missing = '';
  repository = undefined;
  bags = new BagsInMemory();
  [record, page, fetched, requests] = [null, null, 0, []];
  for (const event of [Events.NAVIGATION_REQUESTED, Events.UI_MODAL_SHOW]) {
    bus.on<string>(event, (request: unknown) => requests.push(request as PlainObject));
  }
});

it('fetches its page before it opens, and hands it over to the screen alone', async () => {
  const widget = build();
  await widget.initialize();
  await widget.onPress();
  expect(fetched).toBe(1);
  expect(requests).toMatchObject([{ route: 'AppletScreen', params: { cardId: 'c1', widgetKey: 'order' } }]);
  expect(JSON.stringify(requests)).not.toContain('file://');
  const launch = consumeLaunch(getText(requests[0], 'params.launchId') ?? '');
  expect(launch?.source.uri).toBe('file:///caches/programs/m1/applets/counter/html/en/1-index.html');
  expect(consumeLaunch(getText(requests[0], 'params.launchId') ?? '')).toBeNull();
  await widget.destroy();
  expect(getAppBridge('c1:order')).toBeUndefined();
});

it.each([
  { why: 'it lacks a file', page: THIS_VERSION, lacks: 'a picture', fetches: 1, opens: THIS_VERSION },
  { why: 'its update came only in part', page: '/0-index.html', lacks: 'a script', fetches: 1, opens: THIS_VERSION },
  { why: 'nothing is missing', page: THIS_VERSION, lacks: '', fetches: 0, opens: THIS_VERSION },
])('fetches files before it opens $fetches times: $why', async ({ fetches, opens, ...files }) => {
  [page, missing] = [files.page, files.lacks];
  await build().onPress();
  expect(fetched).toBe(fetches);
  expect(consumeLaunch(getText(requests[0], 'params.launchId') ?? '')?.source).toMatchObject({
    ...{ uri: `file://${opens}`, lacksFilesOf: files.lacks ? 'm1/counter' : undefined },
  });
});

it.each([
  { lacks: 'a picture', opens: [{ route: 'AppletScreen' }], asks: 0 },
  { lacks: 'a script', opens: [], asks: 1 },
])('without a network and $lacks it asks for the network $asks times', async ({ lacks, opens, asks }) => {
  [page, missing] = [THIS_VERSION, lacks];
  jest.spyOn(NetworkMonitor, 'isNetworkAvailable').mockReturnValue(false);
  const asked = jest.fn();
  bus.on(Events.UI_NETWORK_REQUIRED, asked);
  await build().onPress();
  expect(requests).toMatchObject(opens);
  expect([fetched, asked.mock.calls.length]).toEqual([0, asks]);
  consumeLaunch(getText(requests[0], 'params.launchId') ?? '');
  jest.restoreAllMocks();
});

it("lays its own settings over the applet's, and shops as the card's bag does", async () => {
  page = THIS_VERSION;
  const body = { html: HTML, param: { options: { headless: true, hideStatusBar: true } } };
  const widget = build({ options: { hideStatusBar: false } }, body, { guest: true });
  await widget.onPress();
  expect(requests).toMatchObject([{ params: { guest: true, options: { headless: true, hideStatusBar: false } } }]);
  consumeLaunch(getText(requests[0], 'params.launchId') ?? '');
});

it.each([
  { param: {}, expected: { headless: true, webviewProps: { userAgent: 'Orvik', incognito: true } } },
  { param: { props: { incognito: false } }, expected: { webviewProps: { userAgent: 'Orvik', incognito: false } } },
])("lays the program's settings of its page over those of all pages: $param", async ({ param, expected }) => {
  const widget = build(param, { html: HTML }, undefined, { headless: true });
  await widget.onPress();
  expect(requests).toMatchObject([{ params: { options: expected } }]);
});

it('opens in a sheet where the brand wants that', async () => {
  page = '/page.html';
  const widget = build({ appletHost: 'bottomModal' });
  await widget.onPress();
  expect(requests).toMatchObject([{ modalType: 'bottom', widgetId: 'c1:order', applet: { id: 'order' } }]);
});

it('gives its page other data in place of what was stored', async () => {
  await openTestDatabase();
  repository = createWidgetDataRepositoryService(bus);
  const widget = build({ bag: { name: 'counter' } });
  await widget.initialize();
  await widget.setAppletData({ step: 1, draft: { a: 1 } });
  await widget.setAppletData({ step: 2 });
  await widget.preload();
  expect(widget.getAppletData()).toEqual({ step: 2 });
  expect([await widget.getBag(), await build().getBag()]).toEqual([null, null]);
  await widget.destroy();
});

it('shows what its page has stored', async () => {
  const widget = build({ display: 'data' });
  await widget.initialize();
  await widget.preload();
  expect(widget.visible).toBe(false);
  record = { data: { label: 'Table 4' }, badge: { unread: 2 } };
  bus.emit(Events.WIDGET_DATA_UPDATED, { widgetKey: 'order', cardId: 'c1' });
  await until(() => widget.visible);
  expect([widget.label, getValue(widget.badge, 'unread')]).toEqual(['Table 4', 2]);
  await widget.destroy();
});

it('tells how much is in the bag that its page fills', async () => {
  const widget = build({ bag: { name: 'counter' } });
  await widget.initialize();
  await widget.preload();
  expect(widget.badge).toBeNull();
  bags.put('c1', {
    name: 'counter',
    items: [
      { id: 'a', quantity: 2 },
      { id: 'b', kind: 'booking', quantity: 4 },
    ],
  });
  bus.emit(Events.BAG_ITEM_ADDED, { cardId: 'c1', bagName: 'counter' });
  await until(() => getValue(widget.badge, 'unread') === 3);
  getAppBridge(widget.id)?.onBadge?.({ unread: 9 });
  expect(widget.badge).toEqual({ unread: 3 });
  await widget.destroy();
});

it('marks itself as its page asks, and tells what the page has used', async () => {
  const widget = build();
  await widget.initialize();
  const used: unknown[] = [];
  bus.on<string>(Events.WIDGET_USAGE, (news: unknown) => used.push(news));
  for (const widgetId of ['another', widget.id]) bus.emit(Events.APPLET_USAGE, { widgetId, name: 'pay.request' });
  expect(used).toMatchObject([{ key: 'order', kind: 'applet', cardId: 'c1', name: 'applet.pay.request' }]);
  getAppBridge(widget.id)?.onBadge?.({ unread: 9 });
  expect(widget.badge).toEqual({ unread: 9 });
  await widget.destroy();
});
