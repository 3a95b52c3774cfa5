import { applePay, googlePay } from '../nativeModules';
import { READY_REQUEST, toGoogleRequest } from './googleRequest';
import {
  APPLE_PAY_CANCELLED,
  type ApplePayBridge,
  ApplePayBridgeError,
  GOOGLE_PAY_CANCELLED,
  type GooglePayBridge,
  GooglePayBridgeError,
  type GooglePayBridgeErrorCode,
  type WalletSheets,
} from './types';

const readCode = (cause: unknown): GooglePayBridgeErrorCode =>
  (cause as { code?: unknown } | null)?.code === 'PAYMENT_FAILED' ? 'PAYMENT_FAILED' : 'ERROR';

const bridgeTo = (sheet: NonNullable<typeof googlePay>): GooglePayBridge => ({
  async presentGooglePay(config, request) {
    const isTest = config.environment !== 'PRODUCTION';
    const answer = await sheet.ask(JSON.stringify(toGoogleRequest(config, request)), isTest).catch((cause: unknown) => {
      throw new GooglePayBridgeError(cause instanceof Error ? cause.message : String(cause), readCode(cause), cause);
    });
    if (answer === null) throw new GooglePayBridgeError(GOOGLE_PAY_CANCELLED, 'USER_CANCELLED');
    const { info: cardInfo, tokenizationData: paymentData } = JSON.parse(answer).paymentMethodData;
    return { cardInfo, paymentData };
  },
  isGooglePayAvailable: () => sheet.isReady(JSON.stringify(READY_REQUEST), false).catch(() => false),
});

const bridgeToApple = (sheet: NonNullable<typeof applePay>): ApplePayBridge => ({
  async presentApplePay({ payee = 'Orvik', ...config }, { price }) {
    const request = { ...config, payee, price };
    const answer = await sheet.present(request).catch((cause: unknown) => {
      throw new ApplePayBridgeError(cause instanceof Error ? cause.message : String(cause), 'CONTROLLER_ERROR', cause);
    });
    if (answer === null) throw new ApplePayBridgeError(APPLE_PAY_CANCELLED, 'USER_CANCELLED');
    return answer;
  },
  completeApplePay: sheet.completeApplePay,
  // Stripe's payments go through its own library, sheet and all.
  confirmStripeIntent: async () => {
    throw new ApplePayBridgeError('Stripe confirms its payments itself', 'INVALID_CONFIG');
  },
  isApplePayAvailable: sheet.isApplePayAvailable,
});

export const walletSheets: WalletSheets = {
  googlePay: googlePay && bridgeTo(googlePay),
  applePay: applePay && bridgeToApple(applePay),
};
