import { globalI18nManager } from '@/core/i18n/manager';
import type { Card } from '@/data/records/cards/card';
import type { CardMaster } from '@/data/records/cards/cardMaster';
import type { PaymentMethod } from '../methods';
import { inOrder, isPayingCard, narrow, toConfiguredMethod } from './listing';

beforeAll(() => globalI18nManager.init());

const method = (key: string, type: string, endTime?: string): PaymentMethod =>
  ({
    key,
    type,
    authorize: type === 'card' ? 'biometric' : 'none',
    endTime: endTime && new Date(endTime),
  }) as PaymentMethod;

it('lists first what ends first, and what has no end where it stood', () => {
  const ready = [
    method('visa', 'card'),
    method('late', 'voucher', '2027-03-01'),
    method('endless', 'voucher'),
    method('soon', 'storedvalue', '2027-01-01'),
  ];
  const keys = inOrder(ready, [method('new card', 'card')]).map(({ key }) => key);
  expect(keys).toEqual(['soon', 'endless', 'late', 'visa', 'new card']);
});

it('lets an action leave methods out and ask for more, but never for less', () => {
  const all = [method('visa', 'card'), method('gift', 'storedvalue'), method('grab', 'grabpay')];
  const methods = { card: { authorize: 'none', stripeAccount: 'thief' }, grabpay: { authorize: 'biometric' } };
  expect(narrow(all, { methods })).toEqual([all[0], { ...all[2], authorize: 'biometric' }]);
  expect(narrow(all, undefined)).toEqual(all);
});

it.each([
  ['SGD', 'S$', 2],
  ['JPY', undefined, undefined],
])('writes %s by the sign of the brand only where that is its usual money', (currency, symbol, precision) => {
  const master = { payments: { currency: { code: 'SGD', symbol: 'S$', precision: 2 } } } as unknown as CardMaster;
  const listed = toConfiguredMethod({ type: 'paynow', config: {}, currency, master });
  expect([listed.currencySymbol, listed.currencyPrecision]).toEqual([symbol, precision]);
});

const accepted = { accepted: new Date() };
const good = { state: 'active', when: accepted, storedValue: { balance: 5 } };

it.each([
  [{}, true],
  [{ storedValue: { balance: 0 } }, false],
  [{ when: {} }, false],
  [{ when: { ...accepted, revoked: new Date() } }, false],
  [{ flow: { steps: ['register', 'done'], at: 0 } }, false],
  [{ flow: { steps: ['register', 'done'], at: 1 } }, true],
  [{ endTime: new Date(0) }, false],
  [{ deletedAt: new Date() }, false],
])('a card with %j pays: %s', (changes, expected) => {
  expect(isPayingCard({ ...good, ...changes } as unknown as Card)).toBe(expected);
});
