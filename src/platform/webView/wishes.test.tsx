import { readFileSync } from 'node:fs';
import { render } from '@testing-library/react-native';
import type { WebViewProps } from 'react-native-webview';
import { WebView } from './index';

let mockView: WebViewProps | undefined;
jest.mock('react-native-webview', () => ({
  WebView: (props: WebViewProps) => {
    mockView = props;
    return null;
  },
}));

it.each([false, true])(
  'tells no page where the person is, and covers nothing with one that stays in place: %s',
  (staysInPlace) => {
    render(<WebView uri="https://shop.example" staysInPlace={staysInPlace} />);
    expect(mockView).toMatchObject({ geolocationEnabled: false, allowsFullscreenVideo: !staysInPlace });
  },
);

/** No phone runs here. A newer library may answer more, which our own part of its web view then has to know. */
it('knows all that the library answers when a page wishes for something on Android', () => {
  const library = 'node_modules/react-native-webview/android/src/main/java/com/reactnativecommunity/webview';
  const wishesIn = (file: string) =>
    [
      ...readFileSync(file, 'utf8').matchAll(
        /(?:@Override\s+public \S+|override fun) ((?:on(?!Host)|getDefault)\w+)\(/g,
      ),
    ].map(([, name]) => name);
  const answered = ['RNCWebChromeClient.java', 'RNCWebViewManagerImpl.kt'].flatMap((file) =>
    wishesIn(`${library}/${file}`),
  );
  const refused = ['onPermissionRequest', 'onGeolocationPermissionsShowPrompt', 'onCreateWindow'];
  const guard = readFileSync(
    'modules/web-data/android/src/main/java/me/orvik/webdata/GuardedWebViewPackage.kt',
    'utf8',
  );
  const heard = [...guard.slice(guard.indexOf('class Wishes')).matchAll(/override fun (\w+)/g)].map(([, name]) => name);
  expect([...new Set(answered)].sort()).toEqual([...heard, ...refused].sort());
});
