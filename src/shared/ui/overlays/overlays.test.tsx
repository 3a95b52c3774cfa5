import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { backButton } from '@/platform/backButton';
import { clipboard } from '@/platform/clipboard';
import { links } from '@/platform/links';
import { standIns } from '@/platform/standIns';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw, startShowing } from '@/shared/ui/testing/draw';
import { showActionSheet } from './ActionSheet';
import { OverlayManager } from './overlayManager';
import { showDialog } from './showDialog';
import { showErrorDialog } from './showErrorDialog';
import { showSystemDialog } from './showSystemDialog';
import { buildSupportMailto, SUPPORT_EMAIL } from './supportMail';
import {
  copyWithToast,
  showPermissionDeniedToast,
  showQuantityToast,
  showSharingErrorToast,
  showSharingSuccessToast,
  showSuccessToast,
  showToast,
} from './toasts';

const wait = (milliseconds: number) => act(async () => void jest.advanceTimersByTime(milliseconds));
const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));

const messages = () => OverlayManager.getItems().map(({ props }) => ('message' in props ? props.message : undefined));

beforeEach(async () => {
  await globalI18nManager.init();
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  resetGlobalThrottle();
});
afterEach(() => {
  OverlayManager.clear();
  standIns.reset();
  jest.useRealTimers();
});

it('replaces toasts by their tag, and all of them without one', async () => {
  await showToast('old');
  await showToast('time', 'info', { tag: 'time' });
  await showToast('later', 'info', { tag: 'time' });
  expect(messages()).toEqual(['old', 'later']);
  await showToast('new');
  expect(messages()).toEqual(['new']);
});

it('keeps the loading overlay until nobody waits any more', () => {
  OverlayManager.hideLoading();
  OverlayManager.showLoading({ message: 'one' });
  OverlayManager.showLoading({ message: 'two' });
  OverlayManager.hideLoading();
  expect(messages()).toEqual(['two']);
  OverlayManager.hideLoading();
  expect(OverlayManager.getItems()).toEqual([]);
});

it('lets nobody go back below the loading overlay', async () => {
  const goBack = jest.fn(() => true);
  const stop = backButton.watch(goBack);
  draw();
  act(() => OverlayManager.showLoading());
  standIns.pressBack();
  expect(goBack).not.toHaveBeenCalled();
  act(() => OverlayManager.hideLoading());
  standIns.pressBack();
  expect(goBack).toHaveBeenCalledTimes(1);
  stop();
});

it('shows one count at a time beside the toasts, and takes no touches for it', async () => {
  draw();
  await act(() => showToast('Added', 'info', { duration: 0 }));
  await act(() => showQuantityToast(2));
  await act(() => showQuantityToast(3));
  expect(screen.queryByText('2')).toBeNull();
  expect(screen.getByText('3')).toBeTruthy();
  expect(screen.getByText('Added')).toBeTruthy();
  await wait(2000);
  expect(screen.queryByText('3')).toBeNull();
});

it('takes a toast away when its time is up or it is tapped', async () => {
  draw();
  await act(() => showSuccessToast('saved'));
  await wait(2900);
  expect(screen.getByText('saved')).toBeTruthy();
  await wait(500);
  expect(screen.queryByText('saved')).toBeNull();

  await act(() => showToast('stays', 'info', { duration: 0 }));
  await wait(60_000);
  fireEvent.press(screen.getByText('stays'));
  await wait(500);
  expect(screen.queryByText('stays')).toBeNull();
});

it('says whether a text was copied, which a browser may refuse', async () => {
  await copyWithToast('123', 'Card number');
  expect(messages()).toEqual(['Card number copied']);
  jest.spyOn(clipboard, 'write').mockRejectedValueOnce(new Error('NotAllowedError'));
  await copyWithToast('123', 'Card number');
  expect(messages()).toEqual(["That couldn't be copied"]);
});

it('tells of what was shared by whom it has reached', async () => {
  const tell = async (show: () => Promise<string>) => {
    await show();
    return messages();
  };
  expect(await tell(() => showSharingSuccessToast(1, 'Kenji'))).toEqual(['Sent to Kenji']);
  expect(await tell(() => showSharingSuccessToast(2, 'Kenji, Priya'))).toEqual(['Sent to 2 people: Kenji, Priya']);
  expect(await tell(() => showSharingErrorToast('No network'))).toEqual(['Not sent: No network']);
  expect(await tell(showPermissionDeniedToast)).toEqual(['Allow Orvik to see your contacts first.']);
});

it('answers with the pressed button, also of a dialog that waited for its screen', async () => {
  const order: unknown[] = [];
  const onPress = () => order.push(`${ModalManager.getModalCount()} open`);
  const answer = showDialog({ title: 'Remove?', buttons: [{ title: 'Keep' }, { title: 'Remove', onPress }] });
  void answer.then((index) => order.push(index));
  draw();
  await press('Remove');
  expect(order).toEqual([1, '0 open']);
  expect(screen.queryByText('Remove?')).toBeNull();
});

it.each([
  { way: 'its only button', close: () => press('OK') },
  { way: 'a tap beside it', close: () => press('Close') },
  { way: 'the way back', close: () => act(async () => void standIns.pressBack()) },
])('answers a dialog that $way closes with no choice', async ({ close }) => {
  draw();
  const { answer } = await startShowing(() => showDialog({ title: 'Done' }));
  await close();
  expect(await answer).toBe(-1);
});

it.each([
  { way: 'an option', close: () => press('Share'), index: 0 },
  {
    way: 'closing it',
    close: () => act(async () => fireEvent.press(screen.getByTestId('header-close-button'))),
    index: -1,
  },
  { way: 'closing everything', close: () => act(async () => ModalManager.hideAllModals()), index: -1 },
])('answers an action sheet after $way with $index', async ({ close, index }) => {
  draw();
  const options = [{ label: 'Share' }, { label: 'Remove' }];
  const { answer } = await startShowing(() => showActionSheet({ title: 'Card', options }));
  await wait(1000);
  await close();
  await wait(1000);
  expect(await answer).toBe(index);
  expect(screen.queryByText('Card')).toBeNull();
});

it('lets a system alert with buttons be left without an answer only when asked to', async () => {
  const buttons = [{ title: 'Stay' }, { title: 'Leave' }];
  void showSystemDialog({ title: 'Leave?', buttons });
  expect(() => standIns.dismissAlert()).toThrow();
  const answer = showSystemDialog({ title: 'Leave?', buttons, cancelable: true });
  standIns.dismissAlert();
  expect(await answer).toBe(-1);
});

it('offers to write to support about an error, and says where to without a mail app', async () => {
  const answer = showErrorDialog({ message: 'No network', support: { phone: '4915112345678' } });
  expect(standIns.shownAlerts.at(-1)).toMatchObject({ title: 'Something went wrong', message: 'No network' });
  standIns.pressAlertButton('Contact us');
  expect(await answer).toBe(1);
  expect(standIns.openedLinks).toEqual([`mailto:${SUPPORT_EMAIL}?subject=%5BSOS%5D%20Support%20(4915112345678)`]);

  jest.spyOn(links, 'open').mockRejectedValueOnce(new Error('No app opens mailto:'));
  void showErrorDialog({ message: 'No network' });
  await act(async () => standIns.pressAlertButton('Contact us'));
  expect(standIns.shownAlerts.at(-1)?.message).toBe(SUPPORT_EMAIL);
});

it('writes in the mail what its reason is about', () => {
  const link = buildSupportMailto({ reason: 'card-session', data: { cardId: 'c&1', timestamp: 'now' }, to: 'a@b.c' });
  const [address, query] = link.split('?');
  expect(address).toBe('mailto:a@b.c');
  expect(new URLSearchParams(query).get('subject')).toBe('[SOS] Add card');
  expect(new URLSearchParams(query).get('body')).toContain('Card: c&1\nTime: now');
});
