import { initStripe, isPlatformPaySupported } from '@stripe/stripe-react-native';
import { inTurn } from '../stripe/turns';
import type { NativePay } from './types';

export const nativePay: NativePay = {
  isSupported: ({ publishableKey, testEnv, existingPaymentMethodRequired }) =>
    // During a payment the library would forget whose it is.
    inTurn(async () => {
      await initStripe({ publishableKey });
      return isPlatformPaySupported({ googlePay: { testEnv, existingPaymentMethodRequired } });
    }),
};
