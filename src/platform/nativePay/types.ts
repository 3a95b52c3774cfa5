interface NativePayQuery {
  publishableKey: string;
  testEnv: boolean;
  existingPaymentMethodRequired: boolean;
}

/** The wallet that belongs to the phone's system. Paying with it comes with the payment screens. */
export interface NativePay {
  isSupported(query: NativePayQuery): Promise<boolean>;
}
