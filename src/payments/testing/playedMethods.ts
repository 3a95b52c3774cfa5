/** Ways to pay, as a phone in Singapore lists them. */
import type { PaymentMethod } from '../methods';
import { getPaymentMethodIcon } from '../paymentIcons';

export const playedMethod = (changes: Partial<PaymentMethod> & Pick<PaymentMethod, 'key' | 'type'>): PaymentMethod => ({
  provider: 'raderuro',
  name: changes.key,
  icon: getPaymentMethodIcon(changes.type),
  amount: 0,
  currency: 'SGD',
  currencySymbol: 'S$',
  isPart: false,
  payee: 'Morrowbean Coffee',
  ...changes,
});

export const giftCard = (amount: number, more: Partial<PaymentMethod> = {}): PaymentMethod =>
  playedMethod({ key: 'gift', type: 'storedvalue', name: 'Gift card', isPart: true, amount, cardId: 'gift', ...more });

export const voucher = (amount: number, more: Partial<PaymentMethod> = {}): PaymentMethod =>
  playedMethod({ key: `voucher-${amount}`, type: 'voucher', isPart: true, singleUse: true, amount, ...more });

export const visa = playedMethod({
  key: 'visa',
  type: 'card',
  provider: 'stripe',
  name: 'Visa •••• 4242',
  brand: 'Visa',
  last4: '4242',
  paymentMethodId: 'pm_visa',
  customerId: 'cus_1',
});
export const googlePay = playedMethod({ key: 'googlepay', type: 'googlepay', provider: 'stripe', name: 'Google Pay' });
export const alipay = playedMethod({ key: 'alipay', type: 'alipay', provider: 'stripe', name: 'Alipay' });
export const atCounter = playedMethod({ key: 'manual', type: 'manual', name: 'Pay at the counter' });
export const newCard = playedMethod({
  key: 'card',
  type: 'card',
  provider: 'stripe',
  name: 'Card',
  requiresSetup: true,
});
