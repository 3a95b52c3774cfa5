import { AppError } from '@/core/errors/appError';
import { globalI18nManager } from '@/core/i18n/manager';
import { translateFromData as t } from '@/core/i18n/translate';
import { buildErrorMessage, getOOS } from './paymentErrors';
import type { PaymentOutcome } from './request';

beforeAll(() => globalI18nManager.init());

it.each([
  [new AppError({ code: 'payment_card_expired' }), 'This card has expired. Please use another one.'],
  [{ code: 'item_no_stock', message: 'x' }, 'Not enough in stock'],
  [{ code: 'nobody_knows', message: 'x' }, "The payment couldn't be completed. Please try again."],
  [new TypeError('x is undefined'), "The payment couldn't be completed. Please try again."],
  [undefined, "The payment couldn't be completed. Please try again."],
])('tells people of %s', (error, text) => {
  expect(buildErrorMessage(error, t)).toBe(text);
});

const items = [{ variantId: 'v1', quantity: 2 }, { sku: 's2' }];
const failed = (code: string): PaymentOutcome => ({
  status: 'failed',
  result: {
    success: false,
    status: 'failed',
    transactionStatus: 'failed',
    error: { code, message: '', details: { responseData: { error: { details: { items } } } } },
  },
});

it.each([
  { outcome: failed('item_no_stock'), left: [2, 0] },
  { outcome: failed('item_not_found'), left: [0, 0] },
  { outcome: failed('payment_declined'), left: undefined },
  { outcome: { status: 'cancelled' } as const, left: undefined },
])('reports what is left of sold-out things: $left', ({ outcome, left }) => {
  const report = getOOS(outcome, 'card');
  expect(report?.items.map(({ quantity }) => quantity)).toEqual(left);
  if (left)
    expect(report).toMatchObject({ cardId: 'card', bagName: 'default', items: [{ variantId: 'v1', sku: '' }, {}] });
  expect(getOOS(outcome, undefined)).toBeUndefined();
});
