import { act, screen } from '@testing-library/react-native';
import { globalEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { draw } from '@/shared/ui/testing/draw';
import type { PaymentMethod } from '../methods';
import { PaymentResultContent, type PaymentResultContentProps } from './PaymentResultContent';

const paidBy = (type: string, payee: string) => ({ method: { type, payee } as PaymentMethod, amount: 5 });

const heard: unknown[] = [];
const stops: Array<() => void> = [];

beforeEach(async () => {
  await globalI18nManager.init();
  jest.useFakeTimers();
  heard.length = 0;
  for (const event of [Events.UI_HAPTIC_FEEDBACK, Events.UI_PLAY_SOUND]) {
    stops.push(globalEventEmitter.on<string>(event, (data) => heard.push(data)));
  }
});
afterEach(() => {
  for (const stop of stops.splice(0)) stop();
  jest.useRealTimers();
});

const content = (props: Partial<PaymentResultContentProps> = {}) => (
  <PaymentResultContent totalPrice={12.4} currency="SGD" {...props} />
);

it.each([
  { props: {}, payee: 'the store' },
  { props: { payee: 'Morrowbean' }, payee: 'Morrowbean' },
  { props: { selectedPayments: [paidBy('storedvalue', 'Gift'), paidBy('card', 'Café')] }, payee: 'Café' },
  { props: { selectedPayments: [paidBy('voucher', 'Gift')] }, payee: 'Gift' },
])('says that $payee is paid, and how much', ({ props, payee }) => {
  draw(content(props));
  expect(screen.getByText(`Paying ${payee}`)).toBeOnTheScreen();
  expect(screen.getByText(/12\.40/)).toBeOnTheScreen();
});

it('says when it takes longer, and is felt and heard once it has ended', () => {
  const { rerender } = draw(content());
  expect(screen.getByText('Processing your payment')).toBeOnTheScreen();
  act(() => jest.advanceTimersByTime(30_000));
  expect(screen.getByText(/^Still working on it/)).toBeOnTheScreen();
  expect(heard).toEqual([]);
  rerender(content({ resultStatus: 'success' }));
  expect(screen.getByText('Payment successful')).toBeOnTheScreen();
  expect(heard).toEqual([{ type: 'notificationSuccess' }, { sound: 'success' }]);
});

it('shows the cross before it is felt', () => {
  const { rerender } = draw(content());
  rerender(content({ resultStatus: 'fail' }));
  expect([screen.getByText('Payment failed'), heard]).toEqual([expect.anything(), []]);
  act(() => jest.advanceTimersByTime(1000));
  expect(heard).toEqual([{ type: 'notificationError' }, { sound: 'fail' }]);
});
