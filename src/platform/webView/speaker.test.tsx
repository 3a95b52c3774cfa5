import { render } from '@testing-library/react-native';
import { WebView } from './index';

type Tell = (event: { nativeEvent: { data: string; url: string } }) => void;
interface Props {
  readonly injectedJavaScriptBeforeContentLoaded: string;
  readonly onMessage: Tell;
  readonly onLoadStart: Tell;
}
let mockView: Props | undefined;
jest.mock('react-native-webview', () => ({
  WebView: (props: Props) => {
    mockView = props;
    return null;
  },
}));

it('hears the page, and none of its frames', () => {
  const heard: string[] = [];
  render(<WebView uri="file:///page.html" onMessage={(text) => heard.push(text)} />);
  const send = (data: string) => mockView?.onMessage({ nativeEvent: { data, url: 'null' } });
  const begin = () => {
    mockView?.onLoadStart({ nativeEvent: { data: '', url: 'file:///page.html' } });
    const app = { postMessage: send };
    send('first words');
    const script = new Function('window', String(mockView?.injectedJavaScriptBeforeContentLoaded));
    // Some systems run it twice.
    for (const _ of [1, 2]) script({ ReactNativeWebView: app });
    return app;
  };
  begin().postMessage('page');
  send('frame');
  begin().postMessage('next page');
  send('frame');
  expect(heard).toEqual(['first words', 'page', 'first words', 'next page']);
});
