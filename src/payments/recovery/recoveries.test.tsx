import { act, fireEvent, screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { draw } from '@/shared/ui/testing/draw';
import { Recoveries } from './recoveries';

const payment = (correlationId: string, payee: string) => ({ correlationId, payee, totalPrice: 5, currency: 'SGD' });
const FIRST = payment('a', 'Umaroku');
const SECOND = payment('b', 'Morrowbean');

beforeAll(() => globalI18nManager.init());

it('lets the person end a payment that waits for them, and says then what became of it', async () => {
  const recoveries = new Recoveries(new AbortController().signal);
  const end = jest.fn(async () => recoveries.tell({ ...FIRST, result: 'fail', problem: 'Cancelled' }));
  draw();
  await act(async () => recoveries.tell({ ...FIRST, label: 'Not paid yet', ways: { end } }));
  await act(async () => fireEvent.press(await screen.findByText('End the payment')));
  expect(end).toHaveBeenCalledTimes(1);
  expect(await screen.findByText('Cancelled')).toBeOnTheScreen();
  expect(screen.queryByText('End the payment')).toBeNull();
  expect(screen.queryByText('Not paid yet')).toBeNull();
});

it('tells of two payments one after the other, and of none to the next person', async () => {
  const signedOut = new AbortController();
  const recoveries = new Recoveries(signedOut.signal);
  draw();
  await act(async () => recoveries.tell(FIRST));
  await screen.findByText('Paying Umaroku');
  await act(async () => recoveries.tell({ ...SECOND, result: 'fail', problem: 'Declined' }));
  expect(screen.queryByText('Paying Morrowbean')).toBeNull();

  await act(async () => recoveries.tell({ ...FIRST, result: 'success' }));
  await screen.findByText('Payment successful');
  await screen.findByText('Declined', {}, { timeout: 8000 });
  expect(screen.queryByText('Paying Umaroku')).toBeNull();

  signedOut.abort();
  await act(async () => recoveries.tell({ ...payment('c', 'Ostrella'), result: 'success' }));
  expect(screen.queryByText('Paying Ostrella')).toBeNull();
});
