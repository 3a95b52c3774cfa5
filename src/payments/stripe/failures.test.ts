import { StripeFailure } from '@/platform/stripe/types';
import { fromStripe, resolveSdkErrorCode } from './failures';
import { toMinorUnits } from './stripeProvider';

it.each([
  [{ stripeErrorCode: 'card_declined', declineCode: 'insufficient_funds' }, 'payment_card_declined'],
  [{ declineCode: 'insufficient_funds' }, 'payment_insufficient_funds'],
  [{ declineCode: 'lost_card' }, 'payment_card_declined'],
  [{ declineCode: 'generic_decline' }, 'payment_processing_error'],
  [{ declineCode: 'generic_decline' }, 'payment_authentication_required', true],
  [{ stripeErrorCode: 'incorrect_cvc' }, 'payment_card_invalid'],
  [{ message: 'Challenge ended, transaction_status: R' }, 'payment_authentication_required'],
  [{ message: 'Challenge ended, transaction_status: Y' }, 'payment_processing_error'],
  [{ code: 'Canceled' }, 'payment_canceled'],
  // Who gives up at their bank hasn't failed to prove anything.
  [{ code: 'Canceled' }, 'payment_canceled', true],
  [{ code: 'Failed' }, 'payment_declined'],
  [{ code: 'Timeout' }, 'network_timeout'],
  [{ type: 'api_connection_error' }, 'request_server_error'],
  [{}, 'payment_processing_error'],
])('reads %j as %s', (facts, code, is3DS = false) => {
  expect(resolveSdkErrorCode(new StripeFailure(facts), { is3DS })).toBe(code);
});

it('shows the person’s words, and quotes no secret', () => {
  const secret = 'pi_1_secret_abc';
  const failure = new StripeFailure({ localizedMessage: ' ', message: `No such payment: ${secret}` });
  expect(fromStripe(failure)).toMatchObject({ message: 'No such payment: pi_1_secret' });
});

it.each([
  [10.99, 'SGD', 1099],
  [1000, 'JPY', 1000],
  [1.005, 'SGD', 101],
  [150, 'TWD', 15_000],
  [12.5, undefined, 1250],
])('counts %d %s in the smallest unit', (amount, currency, expected) => {
  expect(toMinorUnits(amount, currency)).toBe(expected);
});
