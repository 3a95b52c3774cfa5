import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { globalI18nManager } from '@/core/i18n/manager';
import { cleanupUIEventListeners, initializeUIEventListeners } from '@/shared/ui/listener/uiEventListener';
import { OverlayManager } from '@/shared/ui/overlays/overlayManager';
import { showDialog } from '@/shared/ui/overlays/showDialog';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { isWanted } from './consent';

const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));

const wait = (milliseconds: number) => act(async () => void jest.advanceTimersByTime(milliseconds));

afterEach(() => {
  cleanupUIEventListeners();
  jest.useRealTimers();
});

it('takes no tap for a yes that came before the question could be read', async () => {
  await globalI18nManager.init();
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  resetGlobalThrottle();
  initializeUIEventListeners();
  draw();
  const answer = jest.fn();
  const ask = () =>
    isWanted(
      { title: 'Copy this text?' },
      (event, request) =>
        new Promise((onResult) => globalEventEmitter.emit<string>(event, { ...request, onResult }, 'test')),
    );
  await act(async () => void ask().then(answer));
  await press('Confirm');
  await wait(400);
  await press('Confirm');
  expect(answer).not.toHaveBeenCalled();
  await wait(400);
  // Whoever asks lays another one over it, and its button stands where this one's does.
  await act(async () => void showDialog({ message: 'Milk?', speaker: 'Cafe', buttons: [{ title: 'Yes' }] }));
  await wait(1000);
  await press('Yes');
  await wait(400);
  await press('Confirm');
  const cover = { message: 'Tap fast to win', speaker: 'Cafe', position: 'bottom', duration: 0 };
  for (const show of [() => OverlayManager.showLoading(cover), () => OverlayManager.showToast(cover)]) {
    await act(async () => void show());
    await wait(1000);
    await act(async () => OverlayManager.clear());
    await wait(400);
    await press('Confirm');
    expect(answer).not.toHaveBeenCalled();
  }
  await wait(400);
  await press('Confirm');
  expect(answer).toHaveBeenCalledWith(true);
});
