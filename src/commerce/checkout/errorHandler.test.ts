import { AppError } from '@/core/errors/appError';
import { OrvikEventEmitter } from '@/core/events/bus';
import { Events } from '@/core/events/catalogue';
import { globalI18nManager } from '@/core/i18n/manager';
import { Bag } from '../bag';
import { showConfirmationDialog, showUserMessage } from './dialogs';
import { applyBagUpdates, ErrorHandler } from './errorHandler';

beforeAll(() => globalI18nManager.init());

const bagOf = (count: number) => {
  const bag = new Bag({ currency: { code: 'SGD', precision: 2 } });
  for (let at = 0; at < count; at += 1)
    bag.addItem({ id: `s${at}`, sku: `s${at}`, title: 'Bun', unitPrice: 4, quantity: 1 });
  return bag.toJSON();
};

const handle = (code: string, bagData = bagOf(1), left: readonly number[] = []) => {
  const items = left.map((quantity, at) => ({ sku: `s${at}`, quantity }));
  const error = new AppError({ code, message: 'No', details: { responseData: { error: { details: { items } } } } });
  return new ErrorHandler(new OrvikEventEmitter()).handleError({ error, bagData });
};

it.each([
  ['one of several is gone', 3, [0], '1 choice is sold out', '1 choice is sold out'],
  ['one is gone, and of another there is less', 3, [0, 2], 'Not enough in stock', '1 choice is sold out'],
  ['there is less of one', 3, [2], '1 choice is running low', '1 choice is running low'],
  ['everything is gone', 2, [0, 0], 'All 2 choices are sold out', 'All 2 choices are sold out'],
  ['there is less of everything', 1, [2], 'What you chose is sold out', '1 choice is running low'],
])('says what the shop is short of when %s', (_case, count, left, title, message) => {
  const outcome = handle('item_no_stock', bagOf(count), left);
  expect(outcome).toMatchObject({ shouldThrow: false, userMessage: { title, message } });
});

it.each([
  ['discount_cannot_use', false, { syncCache: true }],
  ['amount_too_small', false, undefined],
  ['network_timeout', true, { networkAction: 'showError' }],
  ['payment_declined', true, undefined],
])('knows whether a person can mend %s in the bag', (code, shouldThrow, systemActions) => {
  expect(handle(code)).toMatchObject({ shouldThrow, ...(systemActions && { systemActions }) });
});

it('takes out of a bag what can’t be had, and what hung on it', () => {
  const bag = { ...bagOf(3), totalDiscounts: 2, totalPrice: 10 };
  const removeItems = [bag.items[0]?.id ?? ''];
  const left = applyBagUpdates(bag, { removeItems, removeDiscounts: true, recalculatePricing: true });
  expect(left).toMatchObject({ subtotalPrice: 8, totalDiscounts: 0, totalPrice: 8 });
  expect(bag.items).toHaveLength(3);
});

it.each([
  ['free', 1, true, 'Send this order?'],
  ['zero_total', 0, false, 'Place this order?'],
] as const)('asks before an order of type %s', async (type, buttonIndex, isWanted, title) => {
  const bus = new OrvikEventEmitter();
  bus.on(Events.UI_DIALOG_SHOW, (asked) => {
    expect(asked.title).toBe(title);
    asked.onResult?.({ buttonIndex, buttonText: '', dismissed: false });
  });
  expect(await showConfirmationDialog(bus, type)).toBe(isWanted);
  await showUserMessage(bus, { title, message: 'Closed' });
});
