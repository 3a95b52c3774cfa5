/** What the phone's wallet shows above its button. */
export interface WalletSheetRequest {
  /** In whole units of the currency, such as 12.5 dollars. */
  readonly totalPrice: number;
  /** The same with the decimals of the currency, such as "12.50". */
  readonly price: string;
  readonly currency: string;
  readonly items?: readonly { readonly label: string; readonly amount: number }[];
}

export interface GooglePayConfig {
  readonly gateway: string;
  readonly gatewayMerchantId: string;
  readonly googlePayMerchantId: string;
  readonly allowedAuthMethods: readonly string[];
  readonly supportedNetworks: readonly string[];
  readonly currencyCode: string;
  readonly countryCode: string;
  /** "PRODUCTION"; anything else pays nothing. */
  readonly environment: string;
}

export interface GooglePayAnswer {
  readonly cardInfo: unknown;
  /** What the payment company takes the money with. */
  readonly paymentData: unknown;
}

export interface ApplePayConfig {
  readonly merchantIdentifier: string;
  readonly supportedNetworks: readonly string[];
  readonly currencyCode: string;
  readonly countryCode: string;
  readonly payee?: string;
  readonly timeout?: number;
}

export interface ApplePayAnswer {
  readonly paymentData: unknown;
  readonly paymentMethod: unknown;
  readonly transactionIdentifier: string;
  /** Of the sheet, which stays open until it is completed. */
  readonly __applePayTxId: string;
}

/** Closing a sheet fails with exactly these words, by which callers know it. */
export const GOOGLE_PAY_CANCELLED = 'User cancelled Google Pay';
export const APPLE_PAY_CANCELLED = 'User cancelled Apple Pay';

type ErrorCode = 'INVALID_CONFIG' | 'INVALID_DETAILS' | 'USER_CANCELLED' | 'PAYMENT_FAILED';
export type GooglePayBridgeErrorCode = ErrorCode | 'GOOGLEPAY_NOT_AVAILABLE' | 'ACTIVITY_ERROR' | 'ERROR';
export type ApplePayBridgeErrorCode =
  ErrorCode | 'APPLEPAY_NOT_AVAILABLE' | 'CONTROLLER_ERROR' | 'WINDOW_ERROR' | 'MODULE_DEALLOCATED' | 'NATIVE_TIMEOUT';

export class GooglePayBridgeError extends Error {
  override readonly name = 'GooglePayBridgeError';
  constructor(
    message: string,
    readonly code: GooglePayBridgeErrorCode,
    readonly originalError?: unknown,
  ) {
    super(message);
  }
}

export class ApplePayBridgeError extends Error {
  override readonly name = 'ApplePayBridgeError';
  constructor(
    message: string,
    readonly code: ApplePayBridgeErrorCode,
    readonly originalError?: unknown,
  ) {
    super(message);
  }
}

export interface GooglePayBridge {
  presentGooglePay(config: GooglePayConfig, request: WalletSheetRequest): Promise<GooglePayAnswer>;
  isGooglePayAvailable(): Promise<boolean>;
}

export interface ApplePayBridge {
  presentApplePay(config: ApplePayConfig, request: WalletSheetRequest): Promise<ApplePayAnswer>;
  /** Closes a sheet that was held open, and shows whether it went well. */
  completeApplePay(sheetId: string, success: boolean): Promise<void>;
  confirmStripeIntent(
    transactionId: string,
    clientSecret: string,
    publishableKey: string,
    stripeAccount: string | null,
  ): Promise<unknown>;
  isApplePayAvailable(): Promise<boolean>;
}

/** The sheets of the phone's wallets, for companies that take its payment data themselves. Null where there is none. */
export interface WalletSheets {
  readonly googlePay: GooglePayBridge | null;
  readonly applePay: ApplePayBridge | null;
}
