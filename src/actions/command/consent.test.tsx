import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { globalI18nManager } from '@/core/i18n/manager';
import { cleanupUIEventListeners, initializeUIEventListeners } from '@/shared/ui/listener/uiEventListener';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw } from '@/shared/ui/testing/draw';
import { isWanted } from './consent';

const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));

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
  await act(async () => void jest.advanceTimersByTime(400));
  await press('Confirm');
  expect(answer).not.toHaveBeenCalled();
  await act(async () => void jest.advanceTimersByTime(400));
  await press('Confirm');
  expect(answer).toHaveBeenCalledWith(true);
});
