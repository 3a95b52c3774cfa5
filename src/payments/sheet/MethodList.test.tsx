import { screen } from '@testing-library/react-native';
import { globalI18nManager } from '@/core/i18n/manager';
import { draw } from '@/shared/ui/testing/draw';
import { comparePaymentMethods, PaymentChoice } from '../selection/choice';
import { giftCard, visa } from '../testing/playedMethods';
import { MethodList } from './MethodList';
import type { Payment, PaymentView } from './payment';

beforeEach(() => globalI18nManager.init());

it.each([
  ['a part of it', 5, { less: true, more: true }],
  ['the least that it may', 1, { less: false, more: true }],
  ['everything', 20, { less: true, more: false }],
])('offers to pay less or more with a balance that pays %s', (_case, amount, expected) => {
  const methods = [giftCard(50), visa];
  const start = new PaymentChoice({ total: 20, currency: 'SGD' });
  const choice = start
    .select(visa)
    .select(giftCard(50))
    .adjust('gift', amount - 20);
  const payment = { inOrder: comparePaymentMethods() } as Payment;
  draw(<MethodList payment={payment} view={{ methods, choice, stage: 'choice' } as PaymentView} />);
  const isOffered = (name: RegExp) => !screen.getByRole('button', { name }).props.accessibilityState?.disabled;
  expect({ less: isOffered(/^Decrease value/), more: isOffered(/^Increase value/) }).toEqual(expected);
});
