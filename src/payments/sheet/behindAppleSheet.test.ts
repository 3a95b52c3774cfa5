import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { ModalManager } from '@/shared/ui/modals/ModalManager';
import { stepBehindAppleSheet } from './behindAppleSheet';
import type { PaymentView } from './payment';
import { ShownState } from './shownState';

jest.mock('@/shared/ui/modals/ModalManager', () => ({
  ModalManager: { setBottomSheetVisibility: jest.fn(), setBottomSheetHidden: jest.fn() },
}));

const seen = jest.mocked(ModalManager.setBottomSheetVisibility);
const hidden = jest.mocked(ModalManager.setBottomSheetHidden);
const sheet = { method: 'applepay', provider: 'stripe', paymentId: 'pi' };

let bus: OrvikEventEmitter;
let view: ShownState<Pick<PaymentView, 'stage'>>;
let end: () => void;

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  bus = new OrvikEventEmitter();
  view = new ShownState<Pick<PaymentView, 'stage'>>({ stage: 'paying' });
  const payment = { read: view.read, follow: view.follow, request: { context: { payerCardId: 'card' } } };
  end = stepBehindAppleSheet(payment as never, 'sheet', bus);
});
afterEach(() => {
  end();
  jest.useRealTimers();
});

const cover = () => {
  bus.emit(Events.PAYMENT_NATIVE_SHEET_STARTED, sheet);
  jest.advanceTimersByTime(1500);
};

it('steps back once Apple’s sheet covers it, and is gone when that has said "paid"', () => {
  bus.emit(Events.PAYMENT_NATIVE_SHEET_STARTED, { ...sheet, method: 'googlepay' });
  jest.advanceTimersByTime(2000);
  expect(seen).not.toHaveBeenCalled();
  cover();
  expect(seen.mock.calls).toEqual([['sheet', 0]]);
  bus.emit(Events.PAYMENT_NATIVE_SHEET_CONFIRMED, sheet);
  expect(hidden).not.toHaveBeenCalled();
  bus.emit(Events.BAG_CLEARED, { cardId: 'card' } as never);
  jest.advanceTimersByTime(300);
  expect(hidden.mock.calls).toEqual([['sheet', true]]);
});

it.each([
  ['the person closes Apple’s sheet', () => bus.emit(Events.PAYMENT_NATIVE_SHEET_FAILED, sheet)],
  ['the payment is refused', () => view.change({ stage: 'refused' })],
])('comes back when %s', (_, fail) => {
  cover();
  fail();
  expect(seen).toHaveBeenLastCalledWith('sheet', 1);
  jest.advanceTimersByTime(10_000);
  expect(hidden).not.toHaveBeenCalled();
});
