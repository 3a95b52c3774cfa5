import { initStripe, isPlatformPaySupported } from '@stripe/stripe-react-native';
import type { NativePay } from './types';

export const nativePay: NativePay = {
  isSupported: async ({ publishableKey, testEnv, existingPaymentMethodRequired }) => {
    await initStripe({ publishableKey });
    return isPlatformPaySupported({ googlePay: { testEnv, existingPaymentMethodRequired } });
  },
};
