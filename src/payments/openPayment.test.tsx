import { act, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { draw, startShowing } from '@/shared/ui/testing/draw';
import { showOpenPayment } from './openPayment';

beforeAll(() => globalI18nManager.init());

it('closes when the payment has ended by itself', async () => {
  let settle = (): void => undefined;
  const settled = new Promise<void>((resolve) => {
    settle = resolve;
  });
  draw();
  const end = async () => undefined;
  const { answer } = await startShowing(() => showOpenPayment({ total: 4.8, currency: 'SGD', end, settled }));
  expect(screen.getByText("A payment for this bag isn't finished yet.")).toBeOnTheScreen();
  await act(async () => settle());
  await act(() => answer);
});
