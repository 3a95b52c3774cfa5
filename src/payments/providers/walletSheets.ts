/** The phone's own payment sheets, for companies that take the card's data themselves. Closing one is no failure. */
import { walletSheets } from '@/platform/walletSheets';
import {
  APPLE_PAY_CANCELLED,
  type ApplePayAnswer,
  type ApplePayBridge,
  ApplePayBridgeError,
  type ApplePayConfig,
  GOOGLE_PAY_CANCELLED,
  type GooglePayAnswer,
  type GooglePayBridge,
  GooglePayBridgeError,
  type GooglePayConfig,
  type WalletSheetRequest,
} from '@/platform/walletSheets/types';

const noGooglePay = async (): Promise<never> => {
  throw new GooglePayBridgeError('GooglePayBridge is only available on Android', 'GOOGLEPAY_NOT_AVAILABLE');
};
const noApplePay = async (): Promise<never> => {
  throw new ApplePayBridgeError('ApplePayBridge is only available on iOS', 'APPLEPAY_NOT_AVAILABLE');
};

const googlePayBridge: GooglePayBridge = walletSheets.googlePay ?? {
  presentGooglePay: noGooglePay,
  isGooglePayAvailable: async () => false,
};
export const applePayBridge: ApplePayBridge = walletSheets.applePay ?? {
  presentApplePay: noApplePay,
  confirmStripeIntent: noApplePay,
  completeApplePay: async () => undefined,
  isApplePayAvailable: async () => false,
};

export const isGooglePayBridgeSupported = (): boolean => walletSheets.googlePay !== null;
export const isApplePayBridgeSupported = (): boolean => walletSheets.applePay !== null;

const unlessCancelled = (words: string) => (cause: unknown) => {
  if (cause instanceof Error && cause.message === words) return null;
  throw cause;
};

/** Null when the person closed the sheet. */
export const captureGooglePayCredentials = (
  config: GooglePayConfig,
  request: WalletSheetRequest,
): Promise<GooglePayAnswer | null> =>
  googlePayBridge.presentGooglePay(config, request).catch(unlessCancelled(GOOGLE_PAY_CANCELLED));

/** Null when the person closed the sheet. Otherwise it stays open until `completeApplePaySheet`. */
export const captureApplePayCredentials = (
  config: ApplePayConfig,
  request: WalletSheetRequest,
): Promise<ApplePayAnswer | null> =>
  applePayBridge.presentApplePay(config, request).catch(unlessCancelled(APPLE_PAY_CANCELLED));

export async function completeApplePaySheet(sheetId: string, success: boolean): Promise<void> {
  if (isApplePayBridgeSupported()) await applePayBridge.completeApplePay(sheetId, success);
}
