import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { standIns } from '@/platform/standIns';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { modalHost, startShowing } from '@/shared/ui/modals/testing/modalHost';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { showActionSheet } from './ActionSheet';
import { OverlayManager } from './overlayManager';
import { showDialog } from './showDialog';
import { showSuccessToast, showToast } from './toasts';

const wait = (milliseconds: number) => act(async () => void jest.advanceTimersByTime(milliseconds));
const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));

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
  const messages = () => OverlayManager.getItems().map(({ props }) => props.message);
  await showToast('old');
  await showToast('time', 'info', { tag: 'time' });
  await showToast('later', 'info', { tag: 'time' });
  expect(messages()).toEqual(['old', 'later']);
  await showToast('new');
  expect(messages()).toEqual(['new']);
});

it('keeps the loading overlay until nobody waits any more', () => {
  const message = () => OverlayManager.getItems()[0]?.props.message;
  OverlayManager.hideLoading();
  OverlayManager.showLoading({ message: 'one' });
  OverlayManager.showLoading({ message: 'two' });
  OverlayManager.hideLoading();
  expect(message()).toBe('two');
  OverlayManager.hideLoading();
  expect(OverlayManager.getItems()).toEqual([]);
});

it('takes a toast away when its time is up or it is tapped', async () => {
  render(modalHost());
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

it('answers with the pressed button, also of a dialog that waited for its screen', async () => {
  const onPress = jest.fn();
  const answer = showDialog({ title: 'Remove?', buttons: [{ title: 'Keep' }, { title: 'Remove', onPress }] });
  render(modalHost());
  await press('Remove');
  expect(await answer).toBe(1);
  expect(onPress).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('Remove?')).toBeNull();
});

it.each([
  { way: 'its only button', close: () => press('OK') },
  { way: 'a tap beside it', close: () => press('Close') },
  { way: 'the way back', close: () => act(async () => void standIns.pressBack()) },
])('answers a dialog that $way closes with no choice', async ({ close }) => {
  render(modalHost());
  const { answer } = await startShowing(() => showDialog({ title: 'Done' }));
  await close();
  expect(await answer).toBe(-1);
});

it.each([
  { way: 'an option', close: () => press('Share'), index: 0 },
  { way: 'cancelling', close: () => press('Cancel'), index: -1 },
  { way: 'closing everything', close: () => act(async () => ModalManager.hideAllModals()), index: -1 },
])('answers an action sheet after $way with $index', async ({ close, index }) => {
  render(modalHost());
  const options = [{ label: 'Share' }, { label: 'Remove' }];
  const { answer } = await startShowing(() => showActionSheet({ title: 'Card', options }));
  await wait(1000);
  await close();
  await wait(1000);
  expect(await answer).toBe(index);
  expect(screen.queryByText('Card')).toBeNull();
});
