import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { until } from '@/core/testing/until';
import type { PlainObject } from '@/core/util/objects';
import { networkControls } from '@/platform/network/index.web';
import { standIns } from '@/platform/standIns';
import { NetworkMonitor } from '@/remote/network/networkMonitor';
import type { SignOnRequest } from '@/shared/signOn/events';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { buildWidget } from '../testing/buildWidget';
import { WifiWidget } from './wifiWidget';

const PORTAL = {
  uri: 'https://portal.test/login',
  successUri: 'https://portal.test/done',
  credentials: { room: '1"; steal(); "2' },
  script: { login: 'enter("{{room}}")' },
};
let status: string;
const requestPermission = jest.fn();
const services = { permissionRepository: { checkPermission: async () => ({ status }), requestPermission } };

const stops: Array<() => void> = [];

beforeAll(() => globalI18nManager.init());
beforeEach(() => {
  status = 'allowed';
  return NetworkMonitor.initialize();
});
afterEach(() => {
  for (const stop of stops.splice(0)) stop();
  NetworkMonitor.cleanup();
  standIns.reset();
});

async function build(network: PlainObject) {
  const built = await buildWidget(WifiWidget, { kind: 'wifi', param: { config: [network] } }, services);
  // The monitor tells the app's own bus.
  stops.push(globalEventEmitter.on(Events.NETWORK_CHANGED, (state) => built.bus.emit(Events.NETWORK_CHANGED, state)));
  await built.widget.activate();
  return built;
}

it("tells whether the phone is in the brand's network, with one sound", async () => {
  const { widget, heard } = await build({ ssid: 'Guests' });
  expect(widget.label).toBe('Wi-Fi');
  networkControls.joinWifi('Guests');
  expect([widget.label, widget.connection]).toEqual(['Connected', { isOnline: true, isConnected: true }]);
  networkControls.joinWifi('Guests', true);
  expect(heard(Events.UI_PLAY_SOUND)).toHaveLength(1);
  expect(heard(Events.WIDGET_CONNECT_WIFI)).toMatchObject([
    { key: 'wifi', kind: 'wifi', cardId: 'c1', ssid: 'Guests' },
  ]);
  networkControls.joinWifi('Home');
  expect(widget.label).toBe('Wi-Fi');
});

it('signs the person in at the page of a network, and lets nothing run there that was only a text', async () => {
  const { widget, bus, heard } = await build({ ssid: 'Guests', sso: PORTAL });
  networkControls.joinWifi('Guests', false);
  expect([widget.label, widget.connection.isOnline]).toEqual(['Sign In', false]);
  const [request] = heard(Events.WIDGET_SSO_WEBVIEW_OPEN) as SignOnRequest[];
  expect(request).toMatchObject({ uri: PORTAL.uri, injectJS: 'enter("1\\"; steal(); \\"2")' });
  bus.emit(Events.WIDGET_SSO_SUCCESS, { widgetId: widget.id });
  await until(() => widget.label === 'Connected');
  expect(heard(Events.WIDGET_CONNECT_WIFI)).toEqual([]);
  networkControls.joinWifi('Guests', true);
  expect(heard(Events.WIDGET_CONNECT_WIFI)).toHaveLength(1);
});

it('tells nothing to a page that anybody could show who calls their network the same', async () => {
  const { heard } = await build({ ssid: 'Guests', sso: { ...PORTAL, uri: 'http://10.0.0.1/login' } });
  networkControls.joinWifi('Guests', false);
  expect(heard(Events.WIDGET_SSO_WEBVIEW_OPEN)).toEqual([]);
});

it.each([
  { why: 'a person who waits', isGone: false, toasts: 1 },
  { why: 'nobody after a sign-out', isGone: true, toasts: 0 },
])('tells $why that a network refused the sign-in', async ({ isGone, toasts }) => {
  OverlayManager.clear();
  const { widget, bus, heard } = await build({ ssid: 'Guests', sso: PORTAL });
  networkControls.joinWifi('Guests', false);
  const pressed = widget.onPress();
  await until(() => heard(Events.UI_LOADING_SHOW).length > 0);
  if (isGone) await widget.destroy();
  bus.emit(Events.WIDGET_SSO_ERROR, { widgetId: widget.id, error: 'refused' });
  await pressed;
  expect(OverlayManager.getItems()).toHaveLength(toasts);
});

it('asks for the location where the phone hides the name of its network', async () => {
  status = 'unknown';
  const { widget } = await build({ ssid: 'Guests' });
  requestPermission.mockImplementation(async () => {
    status = 'allowed';
    networkControls.joinWifi('Guests');
    return true;
  });
  await widget.onPress();
  expect(widget.label).toBe('Connected');
});
