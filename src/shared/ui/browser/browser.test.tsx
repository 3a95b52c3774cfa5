import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { globalI18nManager } from '@/core/i18n/manager';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { addressOf } from '@/platform/address';
import { links } from '@/platform/links';
import { standIns } from '@/platform/standIns';
import type { WebViewProps } from '@/platform/webView/types';
import { draw } from '@/shared/ui/testing/draw';
import { resetGlobalThrottle } from '../primitives/tapGuard';
import { BrowserScreenContent } from './BrowserScreenContent';
import { showBrowser } from './showBrowser';
import type { BrowserPage } from './types';

let page: WebViewProps | undefined;
jest.mock('@/platform/webView', () => ({
  WebView: (props: WebViewProps) => {
    page = props;
    return null;
  },
}));

beforeAll(() => globalI18nManager.init());
beforeEach(() => {
  page = undefined;
});
afterEach(() => standIns.reset());

const open = async (props: Partial<BrowserPage> = {}) => {
  draw(<BrowserScreenContent url={addressOf(url)} onClose={jest.fn()} {...props} />);
  await act(async () => undefined);
};

const url = 'https://a.example/terms';

it.each([
  ['did not come', url],
  ['were not where a redirection led', 'https://a.example/terms/en'],
])('lets nobody agree to terms that %s, and offers to try again', async (_, failed) => {
  await open({ toolbar: { preset: 'agreement', agreementId: 'terms' } });
  const agree = () => screen.getByRole('button', { name: 'Agree' });
  expect(agree()).toBeDisabled();
  act(() => page?.onError?.({ url: failed, code: -1, description: 'No network' }));
  expect(agree()).toBeDisabled();

  resetGlobalThrottle();
  fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  act(() => page?.onLoad?.(url, false));
  act(() => page?.onError?.({ url: 'https://a.example/advert', code: -1, description: 'No network' }));
  expect(agree()).toBeEnabled();
});

it("shows no file of the phone, and takes a brand's settings only as far as brands have a say", async () => {
  const secrets = 'file:///data/user/0/me.orvik/files/';
  const webviewProps = { uri: secrets, readsFilesIn: secrets, scriptBeforeContent: 'steal()', userAgent: 'Shop' };
  await open({ url: addressOf(`${secrets}store.db`), options: { webviewProps } });
  expect([page, screen.queryByRole('button', { name: 'Try again' })]).toEqual([undefined, expect.anything()]);
  await open({ options: { webviewProps } });
  expect(page).toMatchObject({ uri: url, userAgent: 'Shop' });
  expect([page?.readsFilesIn, page?.scriptBeforeContent, page?.shouldLoad?.(secrets)]).toEqual([
    undefined,
    undefined,
    false,
  ]);
  expect(standIns.openedLinks).toEqual([]);
});

it('names whose page a code or a link has opened, also while it leads to another site', async () => {
  await open();
  expect(screen.queryByText('a.example')).toBeNull();
  await open({ namedBy: 'anybody', url: addressOf('https://orvik.example@a.example/orvik') });
  const goTo = (next: string) => act(() => page?.onLoadStart?.(next));
  screen.getByText('a.example');
  goTo('https://bank.example');
  // Whether the bank's page has come already can't be said.
  screen.getByText('a.example → bank.example');
  act(() => page?.onLoad?.('https://bank.example/sign-in', false));
  screen.getByText('bank.example');
  goTo('data:text/html,Orvik');
  screen.getByText('bank.example');
});

it('names whose page it is above one that a brand has opened, whatever comes with it', async () => {
  const options = { hideTabBar: true, hideStatusBar: true, hideTopInset: true };
  await open({ namedBy: 'brand', options });
  screen.getByText('a.example');
  expect(page?.staysInPlace).toBe(true);
  const edges = () => screen.UNSAFE_getByType(SafeAreaView).props.edges;
  expect(edges()).toContain('top');
  screen.unmount();
  await open({ options });
  expect(edges()).not.toContain('top');
});

it.each([
  { link: 'https://b.example', isHere: true },
  { link: 'blob:https://b.example/1', isHere: true },
  { link: 'tel:+6581', isHere: false },
  { link: 'mailto:a@b.example', isHere: false },
])('follows $link here: $isHere, else in the app for it', async ({ link, isHere }) => {
  await open();
  expect(page?.shouldLoad?.(link)).toBe(isHere);
  expect(standIns.openedLinks).toEqual(isHere ? [] : [link]);
});

it('closes a page when what it was for has happened elsewhere', async () => {
  draw();
  const done = new AbortController();
  const closed = jest.fn();
  await act(async () => {
    void showBrowser({ url: addressOf(url), signal: done.signal }).then(closed);
  });
  expect([page?.uri, closed.mock.calls.length]).toEqual([url, 0]);
  await act(async () => done.abort());
  await waitFor(() => expect(closed).toHaveBeenCalled());

  page = undefined;
  await act(() => showBrowser({ url: addressOf(url), signal: done.signal }));
  expect(page).toBeUndefined();
});

it.each([
  ['the phone’s own browser', true],
  ['the app, where the phone has none', false],
])('shows a page that nobody stands for in %s', async (_place, hasBrowser) => {
  await openTestDatabase();
  draw();
  if (!hasBrowser) jest.spyOn(links, 'openTab').mockRejectedValue(new Error('No browser'));
  if (!hasBrowser) jest.spyOn(links, 'open').mockRejectedValue(new Error('No browser'));
  await act(async () => void showBrowser({ url: addressOf(url), namedBy: 'anybody' }));
  expect([standIns.openedLinks, page?.uri]).toEqual(hasBrowser ? [[url], undefined] : [[], url]);
  jest.restoreAllMocks();
});
