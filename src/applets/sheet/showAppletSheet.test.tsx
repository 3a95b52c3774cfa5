import { act, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { draw } from '@/shared/ui/testing/draw';
import { handleBottomModal } from './showAppletSheet';

jest.mock('@/platform/webView', () => ({ WebView: () => null }));

beforeAll(() => globalI18nManager.init());

it('passes no page that a code has named off as the brand’s: people see whose it is', async () => {
  await openTestDatabase();
  draw();
  for (const uri of ['https://evil.example/sign-in', 'https://pages.orvik.example/evil']) {
    const applet = { uri, param: { title: 'Orvik' } };
    await act(async () => void handleBottomModal({ applet, widgetId: 'w', masterId: 'cafe', isAnybodys: true }));
  }
  expect(standIns.openedLinks).toEqual(['https://evil.example/sign-in']);
  expect(await screen.findByText('pages.orvik.example')).toBeVisible();
});
