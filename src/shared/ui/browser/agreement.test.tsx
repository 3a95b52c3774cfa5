import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import type { WebViewProps } from '@/platform/webView/types';
import { modalHost } from '../modals/testing/modalHost';
import { resetGlobalThrottle } from '../primitives/tapGuard';
import { BrowserScreenContent } from './BrowserScreenContent';

let page: WebViewProps;
jest.mock('@/platform/webView', () => ({
  WebView: (props: WebViewProps) => {
    page = props;
    return null;
  },
}));

beforeAll(() => globalI18nManager.init());

const url = 'https://a.example/terms';

it.each([
  ['did not come', url],
  ['were not where a redirection led', 'https://a.example/terms/en'],
])('lets nobody agree to terms that %s, and offers to try again', async (_, failed) => {
  const toolbar = { preset: 'agreement', agreementId: 'terms' } as const;
  render(modalHost(<BrowserScreenContent url={url} toolbar={toolbar} onClose={jest.fn()} />));
  const agree = () => screen.getByRole('button', { name: 'Agree' });
  await act(async () => undefined);
  expect(agree()).toBeDisabled();
  act(() => page.onError?.({ url: failed, code: -1, description: 'No network' }));
  expect(agree()).toBeDisabled();

  resetGlobalThrottle();
  fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  act(() => page.onLoad?.(url));
  act(() => page.onError?.({ url: 'https://a.example/advert', code: -1, description: 'No network' }));
  expect(agree()).toBeEnabled();
});
