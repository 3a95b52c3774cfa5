import { act } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import type { WebViewProps } from '@/platform/webView/types';
import { draw } from '@/shared/ui/testing/draw';
import { AppBridge } from '../bridge/appBridge';
import { registerAppBridge, unregisterAppBridge } from '../bridge/registry';
import type { BridgeServices } from '../bridge/services';
import { AppletWebView } from './AppletWebView';

let page: WebViewProps | undefined;
jest.mock('@/platform/webView', () => ({
  WebView: (props: WebViewProps) => {
    page = props;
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
  const say = (message: object) => act(() => page?.onMessage?.(JSON.stringify(message)));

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
