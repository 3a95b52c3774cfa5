import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { resetGlobalThrottle } from '@/shared/ui/primitives/tapGuard';
import { draw, startShowing } from '@/shared/ui/testing/draw';
import { showOrderSheet } from './OrderSheet';

beforeEach(async () => {
  await globalI18nManager.init();
  jest.useFakeTimers({ doNotFake: ['queueMicrotask'] });
  resetGlobalThrottle();
});
afterEach(() => jest.useRealTimers());

const press = (name: string) => act(async () => void fireEvent.press(screen.getByRole('button', { name })));

it('lets people go whose order takes long, and not before', async () => {
  draw();
  const { answer } = await startShowing(() =>
    showOrderSheet({
      ...{ totalPrice: 19, currency: { code: 'SGD', precision: 2 }, brandName: 'Umaroku', isZeroTotal: false },
      onConfirm: () => new Promise(() => undefined),
    }),
  );
  await press('Confirm');
  await act(async () => jest.advanceTimersByTime(9000));
  expect(screen.getByText('Sending your order')).toBeOnTheScreen();
  expect(screen.queryByRole('button')).toBeNull();
  await act(async () => jest.advanceTimersByTime(1000));
  expect(screen.getByText(/^Still working on it/)).toBeOnTheScreen();
  await press('OK');
  expect(await answer).toBe('left');
});

it('orders nothing that a code has brought up before people can have read what', async () => {
  draw();
  const onConfirm = jest.fn(async () => undefined);
  await startShowing(() =>
    showOrderSheet({
      ...{ totalPrice: 0, currency: { code: 'SGD', precision: 2 }, brandName: 'Umaroku', isZeroTotal: true },
      content: '1 × Tap water',
      onConfirm,
    }),
  );
  await press('Confirm');
  expect(onConfirm).not.toHaveBeenCalled();
  await act(async () => jest.advanceTimersByTime(700));
  await press('Confirm');
  expect(onConfirm).toHaveBeenCalled();
});
