import { act, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { draw } from '@/shared/ui/testing/draw';
import { handleBottomModal } from './showAppletSheet';

jest.mock('@/platform/webView', () => ({ WebView: () => null }));

beforeAll(() => globalI18nManager.init());

it('passes no page that a code has named off as the brand’s: people see whose it is', async () => {
  draw();
  const applet = { uri: 'https://evil.example/sign-in', param: { title: 'Orvik' } };
  await act(async () => void handleBottomModal({ applet, widgetId: 'w', masterId: 'cafe', isAnybodys: true }));
  expect(await screen.findByText('evil.example')).toBeVisible();
});
