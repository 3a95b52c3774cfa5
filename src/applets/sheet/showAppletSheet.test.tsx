import { act, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { openTestDatabase } from '@/data/testing/testDatabase';
import { standIns } from '@/platform/standIns';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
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

it('leaves people a way out of whatever others show: a sheet that they see, and that they can pull down', async () => {
  const show = jest.spyOn(ModalManager, 'showBottomSheet').mockResolvedValue('sheet');
  const modalProps = { enablePanDownToClose: false, enableHandlePanningGesture: false };
  const options = { enablePanDownToClose: false, hideHandle: true, modalProps };
  const sheetWith = async (snapPoints: readonly unknown[]) => {
    const applet = { uri: 'https://menu.cafe.test/' };
    await handleBottomModal({ applet, widgetId: 'w', speaker: 'Café', options: { ...options, snapPoints } });
    return show.mock.lastCall?.[0];
  };
  const open = { enablePanDownToClose: true, hideHandle: false };
  expect(await sheetWith([0, '0%', -50, 'all', 400, '90%'])).toMatchObject({
    ...open,
    snapPoints: [232, '25%', 232, 400, '90%'],
  });
  expect(await sheetWith(['none'])).toMatchObject({ ...open, snapPoints: [232] });
  expect(show.mock.lastCall?.[0]).not.toHaveProperty('enableHandlePanningGesture');
});
