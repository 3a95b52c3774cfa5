import { act, screen } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { type CardMaster, CardMasterModel } from '@/data/records/cards/cardMaster';
import { openTestDatabase } from '@/data/testing/testDatabase';
import type { WebViewProps } from '@/platform/webView/types';
import { SpeakerContext } from '@/shared/ui/primitives/Speaker';
import { draw } from '@/shared/ui/testing/draw';
import type { WidgetContext } from '@/widgets/types';
import { AppBridge } from '../bridge/appBridge';
import { registerAppBridge, unregisterAppBridge } from '../bridge/registry';
import type { BridgeServices } from '../bridge/services';
import { AppletWebView } from './AppletWebView';

let page: WebViewProps | undefined;
const mockRunScript = jest.fn<void, [code: string, page?: string]>();
jest.mock('@/platform/webView', () => ({
  WebView: (props: WebViewProps) => {
    page = props;
    jest
      .requireActual<typeof import('react')>('react')
      .useImperativeHandle(props.ref, () => ({ runScript: mockRunScript, stopLoading: () => undefined }) as never);
    return null;
  },
}));

it('hears a page only while its widget is there, and tells what a script has fetched to its host alone', () => {
  const [heard, fetched] = [jest.fn(), jest.fn()];
  const release = globalEventEmitter.on(Events.WIDGET_MESSAGE, ({ message }) => heard(message));
  const services = { eventEmitter: globalEventEmitter, remoteService: { clean: jest.fn() } };
  const bridge = new AppBridge('order', services as unknown as BridgeServices);
  registerAppBridge(bridge);
  draw(<AppletWebView widgetId="order" source={{ uri: 'https://x.test' }} onInjectedFetchResponse={fetched} />);
  const say = (message: object) => act(() => page?.onMessage?.(JSON.stringify(message), 'https://x.test/order'));

  const answer = { __orvikInjectedFetch: true, id: 1 };
  say({ name: 'hello' });
  say(answer);
  bridge.close();
  say({ name: 'hello' });
  say(answer);
  expect([heard.mock.calls, fetched.mock.calls]).toEqual([[[{ name: 'hello' }]], [[answer]]]);
  release();
  unregisterAppBridge(bridge);
});

const SHOP = 'https://shop.test/menu?table=4';
const KEPT = 'file:///data/applets/order/index.html';

it.each([
  [SHOP, 'https://shop.test', true],
  [SHOP, 'https://www.shop.test/next', true],
  ['http://shop.test/', 'https://www.shop.test/', true],
  [SHOP, 'https://pay.shop.test/', false],
  [SHOP, 'http://shop.test/', false],
  [SHOP, 'https://shop.test:8443/', false],
  [SHOP, 'https://shop.test.evil.test/', false],
  [SHOP, 'https://shop.test@evil.test/', false],
  [SHOP, 'data:text/html,https://shop.test', false],
  [SHOP, 'blob:https://evil.test/1', false],
  [SHOP, KEPT, false],
  [SHOP, '', false],
  [KEPT, KEPT, true],
  [KEPT, 'https://shop.test/', false],
  [KEPT, '', false],
])('of the widget’s page %s, %s speaks for it: %s', (uri, speaker, isHeard) => {
  const heard = jest.fn();
  const services = { eventEmitter: globalEventEmitter, remoteService: { clean: jest.fn() } };
  const bridge = new AppBridge('shop', services as unknown as BridgeServices);
  registerAppBridge(bridge);
  draw(<AppletWebView widgetId="shop" source={{ uri }} onMessage={heard} />);
  act(() => page?.onMessage?.('{"name":"hello"}', speaker));
  expect(heard).toHaveBeenCalledTimes(isHeard ? 1 : 0);

  // A page that a link has led to is told nothing either.
  mockRunScript.mockClear();
  act(() => page?.onLoad?.(speaker, false));
  bridge.emitToApplet('applet.custom.news', 'secret');
  const told = mockRunScript.mock.calls.filter(([code]) => code.includes('secret'));
  expect(told).toEqual([[expect.anything(), isHeard ? speaker : uri]]);
  bridge.close();
  unregisterAppBridge(bridge);
});

const TEA = 'https://shops.test/tea';

it.each([
  ['another shop’s page on its host, told apart by the query', [`${TEA}?at=tea`], `${TEA}?at=bank`, true],
  ['a shop’s page that a mall’s card leads to', ['https://shops.test/map'], TEA, true],
  ['a page elsewhere whose origin its program names', [TEA, 'https://pay.test/tea'], 'https://pay.test/done', true],
  ['a page elsewhere that another program names', [TEA], 'https://bank.test/', false],
])('as a page of the card hears and tells %s', async (_which, own, others, isHeard) => {
  const database = await openTestDatabase();
  const pages = (uris: readonly string[]) => uris.map((uri) => ({ key: uri, kind: 'applet', param: { uri } }));
  database.write(() => {
    CardMasterModel.create(database, { id: 'tea', name: 'Tea', widgets: pages(own) });
    CardMasterModel.create(database, { id: 'bank', name: 'Bank', widgets: pages([others]) });
  });
  const services = { eventEmitter: globalEventEmitter, remoteService: { clean: jest.fn() } };
  const bridge = new AppBridge('shop', services as unknown as BridgeServices);
  const cardMaster = database.objectForPrimaryKey<CardMaster>('CardMaster', 'tea');
  bridge.setContext({ cardId: 'c1', cardMaster } as unknown as WidgetContext);
  registerAppBridge(bridge);
  const heard = jest.fn();
  draw(<AppletWebView widgetId="shop" source={{ uri: own[0] ?? '' }} onMessage={heard} />);
  mockRunScript.mockClear();
  act(() => page?.onLoad?.(others, false));
  act(() => page?.onMessage?.('{"name":"hello"}', others));
  bridge.emitToApplet('applet.custom.news', 'secret');
  const told = mockRunScript.mock.calls.filter(([code]) => code.includes('secret'));
  // The web view runs nothing on another origin than the one that is named to it.
  expect([heard.mock.calls, told]).toEqual([
    isHeard ? [[{ name: 'hello' }]] : [],
    [[expect.anything(), isHeard ? others : own[0]]],
  ]);
  bridge.close();
  unregisterAppBridge(bridge);
});

it.each(['Tea', undefined])('covers no frame that says whose the page is: %s', (speaker) => {
  draw(
    <SpeakerContext value={speaker}>
      <AppletWebView widgetId="shop" source={{ uri: SHOP }} />
    </SpeakerContext>,
  );
  expect(page?.staysInPlace).toBe(speaker !== undefined);
});

it('shows its page anew when the files come without which it has opened', () => {
  const renew = jest.fn(async () => undefined);
  const ready = (appletKey: string, language = 'en') =>
    act(() => globalEventEmitter.emit(Events.APPLET_RESOURCES_READY, { widgetKey: 'order', appletKey, language }));
  draw(<AppletWebView widgetId="order" source={{ uri: KEPT, lacksFilesOf: 'counter' }} onRetry={renew} />);
  ready('another');
  ready('counter', 'de');
  expect(renew).not.toHaveBeenCalled();
  ready('counter');
  expect(renew).toHaveBeenCalledTimes(1);
  screen.rerender(<AppletWebView widgetId="order" source={{ uri: KEPT }} onRetry={renew} />);
  ready('counter');
  expect(renew).toHaveBeenCalledTimes(1);
});
