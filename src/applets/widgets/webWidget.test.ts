import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { getValue } from '@/core/util/objects';
import { CardMasterModel } from '@/data/records/cards/cardMaster';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import type { WidgetServices } from '@/widgets/services';
import type { WidgetContext, WidgetDefinition } from '@/widgets/types';
import { WebWidget } from './webWidget';

afterEach(() => standIns.reset());

function build(bus: OrvikEventEmitter, param: object): WebWidget {
  const requires = { network: false, permissions: [], cardMasterIds: [], acl: false, activeMembership: false };
  const definition = { id: 'c1:web', kind: 'web', key: 'web', label: 'Web', param, requires };
  return new WebWidget(
    definition as unknown as WidgetDefinition,
    { cardId: 'c1', card: { id: 'c1' }, cardMaster: { id: 'm1' }, acl: [] } as unknown as WidgetContext,
    { eventEmitter: bus } as unknown as WidgetServices,
  );
}

it.each([
  { uriMode: 'native', hasTabs: true, expected: ['closed'] },
  { uriMode: 'native', hasTabs: false, expected: ['outside', 'closed'] },
  { uriMode: 'browser', hasTabs: true, expected: ['outside', 'closed'] },
  { uriMode: 'web', hasTabs: true, expected: ['inside'] },
])('opens a page in the place that $uriMode names, with tabs: $hasTabs', async ({ uriMode, hasTabs, expected }) => {
  if (!hasTabs) standIns.withoutBrowserTabs();
  const bus = new OrvikEventEmitter();
  const seen: string[] = [];
  bus.on(Events.WIDGET_BROWSER_OPENED, () => seen.push('outside'));
  bus.on(Events.WIDGET_CLOSED, () => seen.push('closed'));
  bus.on(Events.NAVIGATION_REQUESTED, () => seen.push('inside'));
  const widget = build(bus, { uri: 'https://brand.test/a b', uriMode });
  await widget.onPress();
  expect(seen).toEqual(expected);
  expect(standIns.openedLinks).toEqual(uriMode === 'web' ? [] : ['https://brand.test/a%20b']);
  await widget.destroy();
});

it.each([
  ['https://brand.test/sale?x=1', true],
  ['https://shop.brand.test/', false],
  // Whoever runs the Wi-Fi could answer there.
  ['http://brand.test/', false],
  ['https://brand.test.evil.test/', false],
  ['https://brand.test@evil.test/', false],
  ['javascript:alert(1)//brand.test', false],
  ['/sale', false],
  ['https://sites.test/brand/sale', true],
  ['https://sites.test/brand/?from=https%3A%2F%2Fsites.test', true],
  ['https://sites.test/thief/', false],
  ['https://sites.test/brand/../thief/', false],
  ['https://sites.test/brand/..%2fthief/', false],
  ['https://sites.test/brand/..;/thief/', false],
  // Any brand can have pages there.
  ['https://orvik.example/brand/sale', true],
  ['https://orvik.example/thief/', false],
])('opens %s, which a link has named, once: %s', async (uri, isOpened) => {
  const database = await openTestDatabase();
  database.write(() => {
    for (const name of ['brand', 'thief']) {
      const pages = { key: 'web', kind: 'web', param: { uri: `https://sites.test/${name}/` } };
      CardMasterModel.create(database, { id: name, name, widgets: [pages] });
    }
  });
  const host = ['sites.test', 'orvik.example'].find((shared) => uri.includes(shared));
  const page = host ? `https://${host}/brand/` : 'https://brand.test/';
  const bus = new OrvikEventEmitter();
  const pages: unknown[] = [];
  bus.on(Events.NAVIGATION_REQUESTED, ({ params }) => pages.push(getValue(params, 'url')));
  const widget = build(bus, { uri: page, qs: { name: 'Lina' } });
  const home = widget.address;
  widget.setNavParam({ uri });
  await widget.onPress();
  await widget.onPress();
  expect(pages).toEqual([isOpened ? uri : home, home]);
});

it('tells its page what is meant for it, as plain data', async () => {
  const bus = new OrvikEventEmitter();
  const received: unknown[] = [];
  const $orvik = { onMessage: (message: unknown) => received.push(message) };
  bus.on(Events.WIDGET_INJECT_JAVASCRIPT, ({ code }) => new Function('window', code)({ $orvik }));
  const widget = build(bus, { uri: 'https://brand.test/', injectedJS: '' });
  await widget.initialize();
  const loop: Record<string, unknown> = { name: '<b>"Ana"</b>', go: () => undefined, list: [1, null] };
  loop.self = loop;
  bus.emit(Events.WIDGET_MESSAGE, { targetWidgetId: 'another', payload: 1 });
  bus.emit(Events.WIDGET_MESSAGE, { id: widget.id, message: { targetWidgetId: widget.id, payload: 2 } });
  bus.emit(Events.WIDGET_MESSAGE, { targetWidgetId: widget.id, payload: loop });
  const name = '&lt;b&gt;&quot;Ana&quot;&lt;/b&gt;';
  expect(received).toEqual([{ name, go: '[Unsupported Type]', list: [1, null], self: '[Circular Reference]' }]);
  await widget.destroy();
});
